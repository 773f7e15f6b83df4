#include "login/select_server.h"

#include "core/base/setting_manager.h"
#include "core/ui/ui_define.h"
#include "core/ui/variable_screen.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "net/credentials.h"

using namespace engine;

REGISTER(SelectServer)

namespace {

constexpr float touchDelay = 1;  // seconds, so that the press that has opened this panel doesn't count
constexpr float unselectedAlpha = 0.5f;

std::string& storedServer() { return SettingManager::Instance()->settingData.server; }

}  // namespace

void SelectServer::onEnabled() {
  SelectServerPanel->setActive(false);
  TouchButton->setActive(false);
  TouchText->setActive(false);
  after(touchDelay, &SelectServer::ShowTouchButton);
  serverAutoSelect();
}

void SelectServer::serverAutoSelect() {
  ServerList::Request(whileAlive([this](const ServerList& reply) {
    if (!reply.list.empty()) useServer(reply.list.front().game_code);
  }));
}

void SelectServer::setServer() {
  if (storedServer().empty())
    requestList();
  else
    useServer(storedServer());
}

void SelectServer::ShowServerSelectUI() {
  UIDefine::SET_SERVER_URL(storedServer());
  selectedServerGameCode = storedServer();
  requestList();
}

void SelectServer::requestList() {
  ServerList::Request(whileAlive([this](const ServerList& reply) {
    if (!reply.list.empty()) setServerList(reply);
  }));
}

void SelectServer::setServerList(const ServerList& reply) {
  severList = reply.list;
  severList.resize(std::min(severList.size(), ButtonList.size()));
  for (std::size_t i = 0; i < ButtonList.size(); ++i) ButtonList[i]->setActive(i < severList.size());
  const std::string before = std::exchange(selectedServerGameCode, "");
  Ok->setInteractable(false);  // until a server is chosen
  int chosen = -1;
  for (std::size_t i = 0; i < severList.size(); ++i) {
    const ServerList::Server& server = severList[i];
    ButtonList[i]->find("code")->get<Text>()->setText(server.game_code);
    ButtonList[i]->find("state")->get<Text>()->setText(Lang::MSG("PATCH_SERVER_STATE_" + server.state));
    ButtonList[i]->get<CanvasGroup>()->alpha = 1;
    if (server.game_code == before) chosen = int(i);
  }
  if (chosen >= 0) ServerSelect(chosen);
  SelectServerPanel->get<VariableScreen>()->Show();
}

void SelectServer::ServerSelect(int index) {
  const std::size_t chosen = std::size_t(index);
  if (chosen >= severList.size()) return;
  for (std::size_t i = 0; i < severList.size(); ++i)
    ButtonList[i]->get<CanvasGroup>()->alpha = i == chosen ? 1 : unselectedAlpha;
  selectedServerGameCode = severList[chosen].game_code;
  Ok->setInteractable(true);
}

void SelectServer::ClickSelectOK() {
  if (selectedServerGameCode.empty()) return;
  // Doesn't store the code of a third-party server, because the file names of the player's other records contain the
  // stored code.
  if (Credentials().thirdPartyServer().empty()) {
    storedServer() = selectedServerGameCode;
    SettingManager::Instance()->SaveSetting();
  }
  SelectServerPanel->get<VariableScreen>()->Done();
  useServer(selectedServerGameCode);
}

void SelectServer::useServer(const std::string& gameCode) {
  UIDefine::SET_SERVER_URL(gameCode);
  TouchPanel->setActive(true);
  after(touchDelay, &SelectServer::ShowTouchButton);
}

void SelectServer::ShowTouchButton() {
  TouchButton->setActive(true);
  TouchText->setActive(true);
}

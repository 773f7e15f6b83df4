#include "community/chat/chatting_popup_manager.h"

#include "app/game_master.h"
#include "community/chat/chat_messages.h"
#include "community/chat/chatting_alarm.h"
#include "community/chat/chatting_popup_panel.h"
#include "core/assets/resources.h"
#include "core/base/interruptions.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "core/ui/variable_screen.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(ChattingPopupManager)

namespace {

// Durations in seconds.
constexpr float checkInterval = 300;
constexpr double oldestLine = 7200;
constexpr float waitTime = 3;  // how long a toast is shown

}  // namespace

// ---- Connection

void ChattingPopupManager::Init(const std::string& address) {
  chatAddress = address;
  cancelAll();
  if (chatAddress.empty()) return;
  connectSocket();
  every(checkInterval, checkInterval, &ChattingPopupManager::CheckSocket);
  reconnecting.stop();
  reconnecting = start(Nets::keepOpen(&Nets::IsOpenGameChatting, [this] { CheckSocket(); }));
}

void ChattingPopupManager::CheckSocket() {
  if (!chatAddress.empty() && Nets::GAME_CHATTING().IsClosed()) connectSocket();
}

bool ChattingPopupManager::isChannelReady() const { return Nets::IsOpenGameChatting() && !connecting.running(); }

void ChattingPopupManager::connectSocket() {
  Nets::ResetGameChatting();
  Nets::GAME_CHATTING().Open();
  connecting.stop();
  connecting = start(connect());
}

// Clears the lists before entering the chat, because the answer contains the recent lines again.
Sequence ChattingPopupManager::connect() {
  co_await until(&Nets::IsOpenGameChatting);
  for (std::deque<ChatData>* const lines : {&AllChatDataList, &NormalChatDataList, &SystemChatDataList}) lines->clear();
  Net::WebSocket::NormalConnect::REQ();
}

void ChattingPopupManager::onDestroyed() { Nets::ResetGameChatting(); }

// ---- Lines

void ChattingPopupManager::OnRecentChat(const ChatData& line, bool isAll) {
  if (Date::utcNow().toUnix() - double(line.time) >= oldestLine) return;
  (isAll ? AllChatDataList : line.kind == Normal ? NormalChatDataList : SystemChatDataList).push_back(line);
}

// An existing panel is kept, because the player may be writing in it.
void ChattingPopupManager::OnRecentChatEnd() {
  if (panel)
    panel->ReloadChatting();
  else if (GameMaster::Instance()->isLoadingComplete)
    ReloadChattingPanel();
}

void ChattingPopupManager::add(const ChatData& line, std::deque<ChatData>& ofItsKind) {
  const std::size_t mostLines = std::size_t(ChattingPopupPanel::chatMaxCount());
  for (std::deque<ChatData>* const lines : {&AllChatDataList, &ofItsKind}) {
    lines->push_back(line);
    while (lines->size() > mostLines) lines->pop_front();
  }
  if (panel) panel->AddChat(line);
}

bool ChattingPopupManager::OnClickSend(const std::string& text) {
  CheckSocket();
  if (!isChannelReady()) return false;
  Net::WebSocket::NormalChat::REQ(text);
  return true;
}

void ChattingPopupManager::OnClickDeclare(const ChatData& line) {
  PopupMessage::QUESTION_TOP_PARENT(Lang::MSG("CHATTING_DECLARE"),
                                    format(Lang::MSG("CHATTING_DECLARE_QUESTION"), plainText(line.nickname)), "", true,
                                    [line] { Net::WebSocket::NormalChatReport::REQ(line.nickname, line.time); });
}

// ---- Panel

void ChattingPopupManager::ReloadChattingPanel() {
  if (panel) destroy(panel->object());
  const GameObject pattern = Resources::Load<SceneObject>("ChattingPopupPanel");
  if (!pattern) return;
  panel = copy(pattern, object())->get<ChattingPopupPanel>();
  panel->object().name = pattern->name;
  panel->onChangeAlram(AlramOn);
}

void ChattingPopupManager::OnChattingPanel() {
  if (panel && !TutorialManager::Instance()->isPlayTutorial()) panel->object().get<VariableScreen>()->Show();
}

void ChattingPopupManager::CloseChattingPanel() {
  if (panel) panel->object().get<VariableScreen>()->Done();
}

// ---- Toasts

void ChattingPopupManager::SetAlramPanel(const GameObject& toast) {
  if (!toast) destroy(ChattingAlramPanel);
  ChattingAlramPanel = toast;
}

void ChattingPopupManager::OnClickAlram() {
  AlramOn = !AlramOn;
  if (panel) panel->onChangeAlram(AlramOn);
}

void ChattingPopupManager::OnAddSystemChat(const ChatData& line) {
  add(line, SystemChatDataList);
  if (!checkAlramShow(line)) return;
  coAlram.stop();
  coAlram = start(OnAlram(format(Lang::MSG("CHATTING_SYSTEM_NICKNAME"), plainText(line.nickname), line.contents)));
}

bool ChattingPopupManager::checkAlramShow(const ChatData& line) const {
  if (line.isRecent || line.nickname == UserData::Instance()->Nickname) return false;
  if (!AlramOn || !ChattingAlramPanel || !panel || panel->object().active()) return false;
  return mayInterrupt(Interruption::Announcement);
}

Sequence ChattingPopupManager::OnAlram(std::string text) {
  const GameObject toast = ChattingAlramPanel;
  toast->setActive(true);
  toast->get<ChattingAlarm>()->SetText(text);
  co_await seconds(waitTime);
  if (toast) toast->setActive(false);
}

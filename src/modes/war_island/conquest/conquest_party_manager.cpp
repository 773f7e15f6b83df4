#include "modes/war_island/conquest/conquest_party_manager.h"

#include "app/game_master.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_view_manager.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/tables/rank_letters.h"
#include "engine/base/format.h"
#include "lobby/alarms/popup_alarm.h"
#include "net/requests/conquest_messages.h"

using namespace engine;
using namespace Net::WebSocket;

REGISTER(ConquestPartyManager)

namespace {

constexpr float SEARCH_DELAY = 1;  // seconds

}  // namespace

bool ConquestPartyManager::isRank(int rank) { return rank >= 0 && rank < int(SubViewConquest::RANK_STR.size()); }

bool ConquestPartyManager::PartyRoomData::isWhole() const {
  for (const std::size_t entries :
       {clanname.size(), line_up.size(), line_up_skin.size(), contribute.size(), ready.size(), connect.size()})
    if (entries != nickname.size()) return false;
  return !nickname.empty() && isRank(rank);
}

// The connection.

void ConquestPartyManager::ConnectSocket() {
  if (Nets::CONQUEST().IsOpen()) return;
  Nets::CONQUEST().Open();
  connecting.stop();
  connecting = start(logIn());
}

Sequence ConquestPartyManager::logIn() {
  co_await until([] { return Nets::CONQUEST().IsOpen(); });
  ConquestLogin::REQ();
}

void ConquestPartyManager::CloseSocket() { Nets::CONQUEST().Close(); }
void ConquestPartyManager::onDestroyed() { Nets::ResetConquest(); }

// Finding a room.

void ConquestPartyManager::ChangeState(State newState) {
  NowState = newState;
  if (NowState != Search) cancel(&ConquestPartyManager::searchAgain);
  OnChangeState(NowState);
}

void ConquestPartyManager::PartySearchStart(int avgTime) {
  averageSearchTime = avgTime;
  ChangeState(Search);
  if (!isPending(&ConquestPartyManager::searchAgain)) after(SEARCH_DELAY, &ConquestPartyManager::searchAgain);
}

void ConquestPartyManager::searchAgain() { ConquestJoin::REQ(rank); }

void ConquestPartyManager::SearchComplete() {
  if (NowState == PartyIn || NowState == Game) return;
  ChangeState(PartyIn);
  if (const Ref<UIViewManager> views = UIViewManager::Instance()) views->PushView(View::conquest_main);
}

void ConquestPartyManager::Invite(int roomRank, const std::string& nickname) {
  if (!GameMaster::Instance()->isLoadingComplete) return;
  ConnectSocket();
  if (popupAlarm) popupAlarm->Hide();
  const std::string title =
      format(Lang::MSG("CONQEUST_INVITE_POPUP_TITLE"), SubViewConquest::RANK_STR.at(std::size_t(roomRank)),
             ZQColor::SetColorHtml(ZQColor::BLUE, nickname));
  popupAlarm = PopupAlarm::SHOW_TOP_PARENT(title, Lang::MSG("CONQEUST_INVITE_POPUP_DESC"), true, [nickname] {
    const auto join = [nickname] { ConquestInviteJoin::REQ(nickname); };
    if (GameMaster::Instance()->LoadedScene == GameMaster::UIFLOW) return join();
    PopupMessage::QUESTION_TOP_PARENT("", Lang::MSG("BATTLE_PVE_END_QUESTION"), "", true, join);
  });
}

// In the room.

void ConquestPartyManager::ChangeRoomData(const PartyRoomData& info) {
  masterNickname = info.master;
  rank = info.rank;
  isSecret = info.secret;
  UserList.clear();
  for (std::size_t i = 0; i < info.nickname.size(); ++i)
    UserList.push_back({info.nickname[i], info.clanname[i], info.line_up[i], info.line_up_skin[i], info.contribute[i],
                        info.ready[i], !info.connect[i]});
  OnChangeUserData();
}

void ConquestPartyManager::OnReady(const std::string& nickname, bool is_ready) {
  const auto member = std::ranges::find(UserList, nickname, &PartyUserData::nickname);
  if (member != UserList.end()) member->isReady = is_ready;
  OnChangeUserData();
}

void ConquestPartyManager::ChangeSecret(bool is_secret) {
  isSecret = is_secret;
  OnChangePartyData();
}

void ConquestPartyManager::Delegate(const std::string& nickname) {
  if (nickname == UserData::Instance()->Nickname)
    PopupMessage::MSG({}, Lang::MSG("DELEGATE"), Lang::MSG("CONQUEST_MASTER_DELEGATE_OK"));
  masterNickname = nickname;
  OnChangeUserData();
}

void ConquestPartyManager::BanishUser() {
  ChangeState(None);
  UserList.clear();
  if (const Ref<UIViewManager> views = UIViewManager::Instance()) views->GoView(View::WarIsland);
  PopupMessage::MSG({}, Lang::MSG("BANISH"), Lang::MSG("CONQUEST_BANISH_OK"));
}

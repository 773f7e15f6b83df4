#include "modes/war_island/conquest/conquest_party_manager.h"

#include <algorithm>

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "community/clan/clan_data.h"
#include "core/base/interruptions.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "core/ui/prefer_no.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_messages.h"
#include "modes/war_island/conquest/conquest_party_search_popup.h"
#include "net/http_agent.h"
#include "net/http_wating.h"
#include "rules/conquest.h"
#include "rules/grades.h"

using namespace engine;
using namespace Net::WebSocket;

REGISTER(ConquestPartyManager)

const int ConquestPartyManager::NON_ACTION_TIME = conquest::timeToGetReady;

namespace {

constexpr float SEARCH_DELAY = 1;     // seconds
constexpr float checkInterval = 3;    // seconds
constexpr float connectingTime = 10;  // seconds
constexpr float patience = 2;         // seconds until the waiting circle appears

const std::string& player() { return UserData::Instance()->Nickname; }

// Returns nullptr outside the lobby.
Ref<ConquestPartySearchPopup> partySearchPopup() {
  const GameObject popup = findPath("/UI/PopCanvas/ConquestPartySearchPopup");
  return popup ? popup->get<ConquestPartySearchPopup>() : nullptr;
}

bool isFighting() { return GameMaster::Instance()->LoadedScene != GameMaster::UIFLOW && !battle::isOver(); }

// Leaves the conquest's battle, which counts for nothing without a party. A battle that is still loading is left as
// soon as it is ready.
void leaveBattle() {
  GameMaster& master = *GameMaster::Instance();
  if (master.LoadedScene == GameMaster::CONQUEST && isFighting()) master.ToConquestPartyRoom();
}

void CheckBattle(const std::function<void()>& join) {
  if (!isFighting()) return join();
  preferNo(PopupMessage::QUESTION_TOP_PARENT("", Lang::MSG("BATTLE_PVE_END_QUESTION"), "", true, join));
}

}  // namespace

// ---- Members

const ConquestPartyManager::PartyUserData* ConquestPartyManager::member(const std::string& nickname) const {
  const auto found = std::ranges::find(UserList, nickname, &PartyUserData::nickname);
  return found == UserList.end() ? nullptr : &*found;
}

bool ConquestPartyManager::IsPartyMaster() const { return member(player()) && IsPartyMaster(player()); }
bool ConquestPartyManager::isUserReady() const { return member(player()) && member(player())->isReady; }

bool ConquestPartyManager::isAllReady() const {
  return std::ranges::all_of(UserList,
                             [this](const PartyUserData& one) { return one.isReady || IsPartyMaster(one.nickname); });
}

int ConquestPartyManager::GetSameClanCount() const {
  const std::string clan = ClanData::Instance()->GetJoinedClanName();
  return clan.empty() ? 0 : int(std::ranges::count(UserList, clan, &PartyUserData::clanname));
}

// ---- Connection

void ConquestPartyManager::onCreated() {
  listen(ConquestPartySearchPopup::onClickCancel, &ConquestPartyManager::searchCancel);
  start(keepConnected());
}

void ConquestPartyManager::onLogin(const std::string& address, bool isPlaying) {
  Adress = address;
  balance = 0;
  returning.stop();
  if (isPlaying && NowState == None) returning = start(rejoin());
}

// Returns to the running game after a restart of the client. Tries again until the login succeeds.
Sequence ConquestPartyManager::rejoin() {
  while (NowState == None) {
    co_await until([] { return mayInterrupt(Interruption::Notice); });
    ConnectSocket();
    co_await seconds(checkInterval);
  }
}

void ConquestPartyManager::ConnectSocket() {
  if (Nets::CONQUEST().IsOpen()) return;
  Nets::CONQUEST().Open();
  connecting.stop();
  connecting = start(logIn());
}

Sequence ConquestPartyManager::logIn() {
  isLoggedIn = false;
  cancel(&ConquestPartyManager::searchAgain);  // before the login, the server would refuse it, which ends the search
  co_await until([] { return Nets::CONQUEST().IsOpen(); });
  ConquestLogin::REQ();
  co_await until([this] { return isLoggedIn; });
  if (NowState == Search) searchAgain();
}

// Asks to enter a room by calling `ask`. Waits for the answer to the login first, because earlier messages would be
// lost, and the player may still be in a room that he has left. If the connection is lost before `ask` is answered, the
// next login leads into the room that the player has paid for.
Sequence ConquestPartyManager::enter(Entry way, std::function<void()> ask) {
  const auto waitFor = [](std::function<bool()> condition, float seconds) {
    const double limit = gameClock().realTime + seconds;
    return until([=] { return condition() || gameClock().realTime > limit; });
  };
  const auto isConnected = [this] { return Nets::CONQUEST().IsOpen() && isLoggedIn; };
  const auto isAnswered = [this] { return entry == Entry::None; };
  const bool wasInRoom = isInRoom();
  ConnectSocket();  // the connection may have been lost while the player read the question
  IgnoreClicks::ON(*this, connectingTime);
  co_await waitFor(isConnected, connectingTime);
  IgnoreClicks::OFF(*this);
  if (!wasInRoom && isInRoom()) co_return;  // an earlier request was answered by the login
  if (isConnected()) {
    entry = way;
    ask();
    co_await waitFor(isAnswered, patience);
    if (!isAnswered()) HttpWating::ADD(*this);
    co_await waitFor(isAnswered, HttpAgent::longestWait);
    HttpWating::REMOVE(*this);
    if (isAnswered()) co_return;
  }
  CloseSocket();  // a connection without answers is dead, though it may still count as open
  PopupMessage::MSG_WARNING({}, Lang::MSG("NetworkError"));
}

// Reconnects if necessary: a party needs the messages about its room and game, a searching player the room that is
// found, one who has asked to enter a room the answer, and one who leaves the refund. Also while a battle is paused.
Sequence ConquestPartyManager::keepConnected() {
  while (true) {
    co_await realSeconds(checkInterval);
    const bool awaitsNews = NowState != None || entry != Entry::None || isLeaving;
    if (awaitsNews && Nets::CONQUEST().IsClosed()) ConnectSocket();
  }
}

void ConquestPartyManager::CloseSocket() { Nets::CONQUEST().Close(); }
void ConquestPartyManager::onDestroyed() { Nets::ResetConquest(); }

// Changes the state, and ends what belongs to the old one.
void ConquestPartyManager::ChangeState(State newState) {
  if (std::exchange(NowState, newState) == Game && newState != Game) {
    ConquestGameManager::Instance()->OnConquestStop();
    ConquestGameManager::Instance()->Records.clear();  // the next party starts without records
  }
  entry = Entry::None;
  if (NowState != Search) {
    cancel(&ConquestPartyManager::searchAgain);
    if (const auto popup = partySearchPopup()) popup->Close();
  }
  nonActionWaitCheck();
  OnChangeState(NowState);
}

// Opens a view once no other view change is running: the server's message can arrive during one, when requests to open
// a view are ignored.
Sequence ConquestPartyManager::turnTo(View view) {
  co_await until([] { return !UIViewManager::Instance() || !UIViewManager::Instance()->IsChangingView(); });
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (!views) co_return;
  if (view == View::conquest_main)
    views->PushView(view);
  else
    views->GoView(view);
}

// ---- Finding a room

void ConquestPartyManager::OnClickCreate(int grade, bool sceret) {
  entering = start(enter(Entry::Page, [=] { ConquestCreate::REQ(grade, sceret); }));
}

void ConquestPartyManager::OnClickSearch(int grade) {
  const int price = GameMaster::Instance()->GetBattleCost(GameMaster::CONQUEST, 1);
  PopupMessage::RESOURCE_GOLD(price, {}, Lang::MSG("CONQUEST_PARTY_IN_QUESTION"), "", true, whileAlive([this, grade] {
                                entering = start(enter(Entry::Page, [this, grade] {
                                  rank = grade;
                                  ConquestJoin::REQ(rank);
                                }));
                              }));
}

void ConquestPartyManager::PartySearchStart(int avgTime) {
  if (isInRoom()) return;  // the player has accepted an invitation in the meantime
  ChangeState(Search);
  if (const auto popup = partySearchPopup()) popup->StartSearch(avgTime);
  if (!isPending(&ConquestPartyManager::searchAgain)) after(SEARCH_DELAY, &ConquestPartyManager::searchAgain);
}

void ConquestPartyManager::searchAgain() { ConquestJoin::REQ(rank); }
void ConquestPartyManager::searchCancel() { ChangeState(None); }

// Shows the room that the player has entered. An invitation can come during a battle, which then ends.
void ConquestPartyManager::SearchComplete() {
  if (isInRoom()) return;
  const bool isInvited = entry == Entry::Invitation;
  ChangeState(PartyIn);
  if (isInvited) return GameMaster::Instance()->ToConquestPartyRoom();
  turning.stop();
  turning = start(turnTo(View::conquest_main));
}

void ConquestPartyManager::InviteUser(const std::string& nickname) {
  PopupMessage::QUESTION({}, Lang::MSG("INVITE"), format(Lang::MSG("CONQUEST_PARTY_INVITE"), plainText(nickname)), "",
                         true, [nickname] { ConquestInvite::REQ(nickname); });
}

void ConquestPartyManager::Invite(int roomRank, const std::string& nickname) {
  if (!GameMaster::Instance()->isLoadingComplete) return;
  ConnectSocket();
  if (popupAlarm) popupAlarm->Hide();
  const std::string title = format(Lang::MSG("CONQEUST_INVITE_POPUP_TITLE"), conquestGrades.at(std::size_t(roomRank)),
                                   ZQColor::SetColorHtml(ZQColor::BLUE, plainText(nickname)));
  const int price = UserData::Instance()->ValidSuperPassTime() ? 0 : conquest::priceByGrade.at(std::size_t(roomRank));
  const auto join = whileAlive([this, nickname] {
    entering = start(enter(Entry::Invitation, [nickname] { ConquestInviteJoin::REQ(nickname); }));
  });
  popupAlarm = PopupAlarm::SHOW_TOP_PARENT(title, format(Lang::MSG("CONQEUST_INVITE_POPUP_DESC"), written(price)), true,
                                           [join] { CheckBattle(join); });
}

// ---- In the room

void ConquestPartyManager::OnClickReady() {
  if (member(player())) ConquestReady::REQ(!isUserReady());
}

void ConquestPartyManager::ChangeSecret() { ConquestSecret::REQ(!isSecret); }
void ConquestPartyManager::BanishUser(const std::string& nickname) { ConquestExile::REQ(nickname); }
void ConquestPartyManager::DelegateUser(const std::string& nickname) { ConquestMandate::REQ(nickname); }
void ConquestPartyManager::SendMacroChat(int id) { ConquestMacroChat::REQ(id); }

void ConquestPartyManager::ReciveMacro(const MacroChatData& data) { OnReviceChat(data); }

void ConquestPartyManager::ChangeRoomData(const PartyRoomData& info) {
  masterNickname = info.master;
  rank = info.rank;
  isSecret = info.secret;
  UserList.clear();
  for (std::size_t i = 0; i < info.nickname.size(); ++i)
    UserList.push_back({info.nickname[i], info.clanname[i], info.line_up[i], info.line_up_skin[i], info.contribute[i],
                        info.ready[i], !info.connect[i]});
  nonActionWaitCheck();
  OnChangeUserData();
}

void ConquestPartyManager::OnReady(const std::string& nickname, bool is_ready) {
  const auto found = std::ranges::find(UserList, nickname, &PartyUserData::nickname);
  if (found != UserList.end()) found->isReady = is_ready;
  nonActionWaitCheck();
  OnChangeUserData();
}

void ConquestPartyManager::OnContribute(const std::string& nickname, int points) {
  const auto found = std::ranges::find(UserList, nickname, &PartyUserData::nickname);
  if (found == UserList.end() || found->contribute == points) return;
  found->contribute = points;
  OnChangeUserData();
}

void ConquestPartyManager::ChangeSecret(bool is_secret) {
  isSecret = is_secret;
  OnChangePartyData();
}

void ConquestPartyManager::Delegate(const std::string& nickname) {
  if (nickname == player()) PopupMessage::MSG({}, Lang::MSG("DELEGATE"), Lang::MSG("CONQUEST_MASTER_DELEGATE_OK"));
  masterNickname = nickname;
  nonActionWaitCheck();
  OnChangeUserData();
}

// ---- Getting ready

void ConquestPartyManager::nonActionWaitCheck() {
  nonActionWaitStartCheck();
  nonActionWaitReadyCheck();
}

void ConquestPartyManager::nonActionWaitStartCheck() {
  isGameStartCounting = NowState == PartyIn && UserList.size() > 1 && isAllReady();
  if (isGameStartCounting) onGameStart();
}

void ConquestPartyManager::nonActionWaitReadyCheck() {
  const bool isAwaited = NowState == PartyIn && !IsPartyMaster() && !isUserReady();
  if (isAwaited && !coNonActionReady.running()) coNonActionReady = start(nonActionWait());
  if (isAwaited) return;
  coNonActionReady.stop();
  OnChangeNoAction(0, false);
}

Sequence ConquestPartyManager::nonActionWait() {
  for (int left = NON_ACTION_TIME; left > 0; --left) {
    OnChangeNoAction(left, true);
    co_await seconds(1);
  }
  OnChangeNoAction(0, true);
  PopupMessage::MSG_WARNING({}, Lang::MSG("CONQUEST_NO_READY_EXIT"));
  ExitParty();
}

void ConquestPartyManager::OnClickStart() {
  if (NowState == Game) return;
  ChangeState(Game);
  ConquestGameManager::Instance()->ConquestStart();
}

// ---- Leaving the room

void ConquestPartyManager::ExitParty() {
  if (!isInRoom()) return;  // a second press while the view fades out
  isLeaving = true;
  ConquestExit::REQ();
  OutParty();
}

void ConquestPartyManager::OutParty() {
  ChangeState(None);
  UserList.clear();
  turning.stop();
  turning = start(turnTo(View::WarIsland));
}

void ConquestPartyManager::BanishUser(int share) {
  OutParty();
  std::string words = Lang::MSG("CONQUEST_BANISH_OK");
  if (share > 0) words += "\n" + format(Lang::MSG("CONQUEST_SHARE"), written(share));
  // The player may be in a battle, or one may be loading.
  PopupMessage::MSG_TOP_PARENT(Lang::MSG("BANISH"), words, true, leaveBattle);
}

void ConquestPartyManager::OnEntryLost() {
  const bool hasAsked = std::exchange(entry, Entry::None) != Entry::None;
  if (hasAsked && entering.running()) PopupMessage::MSG_WARNING({}, Lang::MSG("CONQUEST_LINE_DOWN"));
}

// If a game has ended in the meantime, its result has arrived before this. Without one, the server has lost the game.
void ConquestPartyManager::OnReconnect(bool isBanished) {
  returning.stop();
  OnEntryLost();
  if (!isInRoom() || (NowState == Game && ConquestGameManager::Instance()->result)) return;
  if (isBanished) return BanishUser();
  OutParty();
  PopupMessage::MSG_WARNING({}, Lang::MSG("CONQUEST_CONNECTION_LOST"), true, leaveBattle);
}

// Also called after a restart of the client; the war island's page then has a button back to the map.
void ConquestPartyManager::OnReturn() { OnClickStart(); }

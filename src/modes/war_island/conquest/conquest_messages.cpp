#include "modes/war_island/conquest/conquest_messages.h"

#include <utility>

#include "core/base/capped_sum.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/macro_script.h"
#include "data/tables/mod_script.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "rules/conquest.h"
#include "rules/errors.h"

bool PartyRoomData::isWhole() const {
  for (const std::size_t entries :
       {clanname.size(), line_up.size(), line_up_skin.size(), contribute.size(), ready.size(), connect.size()})
    if (entries != nickname.size()) return false;
  return !nickname.empty() && conquest::isGrade(rank);
}

namespace Net::WebSocket {

namespace {

const ReceivedMessages<ConquestLogin, ConquestCreate, ConquestJoin, ConquestInvite, ConquestInviteJoin, ConquestReady,
                       ConquestSecret, ConquestMandate, ConquestExile, ConquestExit, ConquestMacroChat, ConquestGame,
                       ConquestBattle, ConquestDamage, ConquestBattleEnd, ConquestSignal, ConquestActionPoint,
                       ConquestResult>
    received;

ConquestPartyManager& party() { return *ConquestPartyManager::Instance(); }
ConquestGameManager& game() { return *ConquestGameManager::Instance(); }

void expectWhole(const ConquestGameData& news) {
  expect(news.fury >= 0 && news.fury <= conquest::mostFury, "no such fury");
  for (const ConquestGameData::Stage& stage : news.stages)
    expect(ConquestScript::GET(stage.id) && splitIds(stage.named_hp), "no such stage");
  expect(news.stages.size() == ConquestScript::GET_LIST().size(), "other stages");
}

void changeRoom(const PartyRoom& info) {
  expect(info && info->isWhole(), "no room");
  party().ChangeRoomData(*info);
}

void pay(int price) {
  UserData::Instance()->DecGold(price);
  party().balance = cappedSum(party().balance, -price);
}

void enterRoom(const PartyRoom& info, int price) {
  expect(price >= 0, "no price");
  changeRoom(info);
  pay(price);
}

// Handles a refused request to enter a room. If the player is in a room unknown to the client, the answer to an earlier
// request was lost, and a login leads into that room. If he isn't waiting any more, he has clicked twice on a slow
// connection.
void refuseEntry(WebSocketMessage& request, const std::string& err_msg) {
  using Party = ConquestPartyManager;
  const bool isInParty = err_msg == codeOf(Error::InParty);
  if (isInParty && !party().isInRoom()) return ConquestLogin::REQ();
  const bool isAwaited = std::exchange(party().entry, Party::Entry::None) != Party::Entry::None;
  if (isInParty && !isAwaited) return;
  request.WebSocketMessage::Failed(err_msg);
}

void settle(int gold, const std::optional<ConquestStanding>& standing, int mod = 0,
            RecordTypes::Place from = RecordTypes::Place::None) {
  expect(gold >= 0, "no refund");
  expect(!standing || conquest::isGrade(standing->t_q_r), "no such rank");
  if (standing) {
    UserRecord& record = *UserRecord::Instance();
    record.TotalConquest = standing->t_q;
    record.TotalConquestWin = standing->t_q_w;
    record.TotalConquestRank = standing->t_q_r;
    record.TotalConquestKill = standing->t_q_k;
    record.TotalConquestDeath = standing->t_q_d;
    record.UpdateFellowshipConquesCompetitiontExp(standing->q_p_f_e);
  }
  UserData::Instance()->IncResouce(from, AddResourceData().AddGold(gold).AddMod(mod), "");
  party().balance = cappedSum(party().balance, gold);
}

}  // namespace

void ConquestLogin::REQ() {
  const bool isPlaying = party().NowState == ConquestPartyManager::Game && !Net::WebSocket::game().result;
  Send({{"nickname", UserData::Instance()->Nickname},
        {"awaits_result", isPlaying},
        {"fights", Net::WebSocket::game().hasBattle()},
        {"leaves", party().isLeaving}});
}

void ConquestLogin::Succeeded() {
  if (game) expectWhole(*game);
  settle(r_gold, standing);
  pay(capped(std::int64_t(party().balance) - balance));
  party().isLoggedIn = true;
  if (info && party().isLeaving) {  // the first request was lost with the connection, like those after it
    party().OnEntryLost();
    return ConquestExit::REQ();
  }
  party().isLeaving = false;
  if (!info) {
    party().OnReconnect(exile);
    return Net::WebSocket::game().ReportAgain();  // the last battle's result screen may wait for the answer
  }
  changeRoom(info);
  if (!game) return party().isInRoom() ? party().ChangeState(ConquestPartyManager::PartyIn) : party().SearchComplete();
  party().OnReturn();
  Net::WebSocket::game().Update(*game);
  Net::WebSocket::game().repeatSignal();
  Net::WebSocket::game().ReportAgain();
}

// LineRefused closes the connection; a client in a party then logs in again. The server never refuses a login this way.
void ConquestLogin::Failed(const std::string& err_msg) {
  if (err_msg == codeOf(Error::LineRefused)) return party().CloseSocket();
  WebSocketMessage::Failed(err_msg);
}

void ConquestCreate::Succeeded() {
  enterRoom(info, c_gold);
  party().SearchComplete();
}

void ConquestCreate::Failed(const std::string& err_msg) { refuseEntry(*this, err_msg); }

void ConquestJoin::Succeeded() {
  if (!info) return party().PartySearchStart(average_time);
  enterRoom(info, c_gold);
  party().SearchComplete();
}

// The client doesn't repeat a refused request, so the search ends.
void ConquestJoin::Failed(const std::string& err_msg) {
  if (err_msg != codeOf(Error::InParty) && !party().isInRoom()) party().ChangeState(ConquestPartyManager::None);
  refuseEntry(*this, err_msg);
}

void ConquestInvite::Succeeded() {
  expect(conquest::isGrade(rank), "no such rank");
  if (receiver == UserData::Instance()->Nickname) party().Invite(rank, sender);
}

void ConquestInviteJoin::Succeeded() {
  enterRoom(info, c_gold);
  party().entry = ConquestPartyManager::Entry::Invitation;
  party().SearchComplete();
}

void ConquestInviteJoin::Failed(const std::string& err_msg) { refuseEntry(*this, err_msg); }

void ConquestReady::Succeeded() { party().OnReady(nickname, ready); }
void ConquestSecret::Succeeded() { party().ChangeSecret(secret); }
void ConquestMandate::Succeeded() { party().Delegate(nickname); }
void ConquestMacroChat::Succeeded() { party().ReciveMacro({MacroScript::sentId(msg), nickname}); }

void ConquestExile::Succeeded() {
  if (info) return changeRoom(info);
  if (!exile) return;
  settle(r_gold, standing, 0, is_share ? RecordTypes::Place::Conquest : RecordTypes::Place::None);
  party().BanishUser(is_share ? r_gold : 0);
  announceLessons();
}

void ConquestExit::Succeeded() {
  if (info) return changeRoom(info);
  party().isLeaving = false;
  settle(r_gold, standing, 0, is_share ? RecordTypes::Place::Conquest : RecordTypes::Place::None);
  if (party().isInRoom()) party().OutParty();  // a late message may have put the player back into the room
  announceLessons();
}

// ---- Game

void ConquestGame::Succeeded() {
  expectWhole(game);
  if (!party().isInRoom()) return;  // sent before the server knew that the player had left
  party().OnClickStart();           // starts the game, unless the countdown has done so
  Net::WebSocket::game().Update(game);
}

void ConquestBattle::Succeeded() {
  expect(bool(ConquestScript::GET(stage)), "no such stage");
  if (party().NowState == ConquestPartyManager::Game) game().BeginBattle();
}

void ConquestBattle::Failed(const std::string& err_msg) {
  if (game().OnAnswer()) WebSocketMessage::Failed(err_msg);
}

void ConquestBattleEnd::Succeeded() {
  expect(gain.stars >= 0, "no stars");
  game().OnReported(gain);
}

// NoBattle: the server has ended this battle already, e.g. by an earlier copy of the report. Other errors refuse the
// report, e.g. because the game has ended.
void ConquestBattleEnd::Failed(const std::string& err_msg) {
  if (err_msg == codeOf(Error::CannotSave))
    PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(err_msg), true, [] { game().ReportAgain(); });
  else
    game().OnRefused(err_msg == codeOf(Error::NoBattle));
}

void ConquestSignal::Failed(const std::string& err_msg) {
  game().forgetSignal();
  WebSocketMessage::Failed(err_msg);
}

void ConquestActionPoint::Succeeded() {
  expect(c_gold >= 0, "no price");
  pay(c_gold);
}

void ConquestResult::Succeeded() {
  expectWhole(game);
  expect(r_mod_id == 0 || ModScript::GET(r_mod_id), "no such mod");
  settle(r_gold, standing, r_mod_id, RecordTypes::Place::Conquest);
  if (party().NowState == ConquestPartyManager::Game)
    Net::WebSocket::game().Finish({won, r_gold, r_mod_id, reward, game});
}

}  // namespace Net::WebSocket

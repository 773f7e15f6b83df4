#include "net/requests/conquest_messages.h"

#include "app/game_master.h"
#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "net/requests/reply_rules.h"
#include "rules/conquest.h"

bool PartyRoomData::isWhole() const {
  for (const std::size_t entries :
       {clanname.size(), line_up.size(), line_up_skin.size(), contribute.size(), ready.size(), connect.size()})
    if (entries != nickname.size()) return false;
  return !nickname.empty() && conquest::isGrade(rank);
}

namespace Net::WebSocket {

namespace {

ConquestPartyManager& party() { return *ConquestPartyManager::Instance(); }

void changeRoom(const PartyRoom& info) {
  expect(info && info->isWhole(), "no room");
  party().ChangeRoomData(*info);
}

void enterRoom(const PartyRoom& info, int price) {
  expect(price >= 0, "no price");
  changeRoom(info);
  UserData::Instance()->DecGold(price);
}

void settle(int gold, const std::optional<ConquestStanding>& standing) {
  expect(gold >= 0, "no refund");
  expect(!standing || conquest::isGrade(standing->t_q_r), "no such rank");
  if (standing) {
    UserRecord& record = *UserRecord::Instance();
    record.TotalConquest = standing->t_q;
    record.TotalConquestWin = standing->t_q_w;
    record.TotalConquestRank = standing->t_q_r;
    record.UpdateFellowshipConquesCompetitiontExp(standing->q_p_f_e);
  }
  UserData::Instance()->IncResouce(RecordTypes::Place::None, AddResourceData().AddGold(gold), "");
}

}  // namespace

void ConquestLogin::REQ() { Send({{"nickname", UserData::Instance()->Nickname}}); }

void ConquestLogin::Succeeded() {
  settle(r_gold, standing);
  party().OnReconnect();
}

void ConquestCreate::Succeeded() {
  enterRoom(info, c_gold);
  party().SearchComplete();
}

void ConquestJoin::Succeeded() {
  if (!info) return party().PartySearchStart(average_time);
  enterRoom(info, c_gold);
  party().SearchComplete();
}

void ConquestInvite::Succeeded() {
  expect(conquest::isGrade(rank), "no such rank");
  if (receiver == UserData::Instance()->Nickname) party().Invite(rank, sender);
}

void ConquestInviteJoin::Succeeded() {
  enterRoom(info, c_gold);
  party().ChangeState(ConquestPartyManager::PartyIn);
  GameMaster::Instance()->ToConquestPartyRoom();
}

void ConquestReady::Succeeded() { party().OnReady(nickname, ready); }
void ConquestSecret::Succeeded() { party().ChangeSecret(secret); }
void ConquestMandate::Succeeded() { party().Delegate(nickname); }
void ConquestMacroChat::Succeeded() { party().ReciveMacro({phraseOf(msg), nickname}); }

void ConquestExile::Succeeded() {
  if (info) return changeRoom(info);
  if (!exile) return;
  settle(r_gold, standing);
  party().BanishUser();
  announceLessons();
}

void ConquestExit::Succeeded() {
  if (info) return changeRoom(info);
  settle(r_gold, standing);
  if (party().isInRoom()) party().OutParty();  // news of the room have crossed the farewell
  announceLessons();
}

}  // namespace Net::WebSocket

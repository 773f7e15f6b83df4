#include "net/conquest_messages.h"

#include <limits>

#include "core/add_resource_data.h"
#include "core/game_master.h"
#include "core/ui_view_manager.h"
#include "data/user_data.h"
#include "lobby/popup_alarm_manager.h"

namespace Net::WebSocket {

namespace {

constexpr float noticeDelay = 2;  // seconds

ConquestPartyManager& party() { return *ConquestPartyManager::Instance(); }

void changeRoom(const PartyRoom& info) {
  if (!info || !info->isWhole()) throw UnreadableReply("no room");
  party().ChangeRoomData(*info);
}

void enterRoom(const PartyRoom& info, int price) {
  if (price < 0) throw UnreadableReply("no price");
  changeRoom(info);
  UserData::Instance()->DecGold(std::min(price, UserData::Instance()->Gold));
}

void refund(int gold) {
  UserData& user = *UserData::Instance();
  if (gold < 0 || user.Gold > std::numeric_limits<int>::max() - gold) throw UnreadableReply("no refund");
  user.IncResouce(RecordTypes::Place::None, AddResourceData().AddGold(gold), "");
}

void showNotices() {
  PopupAlarmManager::Instance()->PushClickSchool();
  PopupAlarmManager::Instance()->Show(noticeDelay, true);
}

}  // namespace

void ConquestLogin::REQ() { Send({{"nickname", UserData::Instance()->Nickname}}); }

void ConquestCreate::Succeeded() {
  enterRoom(info, c_gold);
  if (const auto views = UIViewManager::Instance()) views->PushView(View::conquest_main);
}

void ConquestJoin::Succeeded() {
  if (!info) return party().PartySearchStart(average_time);
  enterRoom(info, c_gold);
  party().SearchComplete();
}

void ConquestInvite::Succeeded() {
  if (!ConquestPartyManager::isRank(rank)) throw UnreadableReply("no such rank");
  if (receiver == UserData::Instance()->Nickname) party().Invite(rank, sender);
}

void ConquestInviteJoin::Succeeded() {
  enterRoom(info, c_gold);
  party().ChangeState(ConquestPartyManager::PartyIn);
  GameMaster::Instance()->ToConquestPartyRoom();
}

void ConquestExile::Succeeded() {
  if (info) return changeRoom(info);
  if (!exile) return;
  refund(r_gold);
  party().BanishUser();
  showNotices();
}

void ConquestExit::Succeeded() {
  if (info) return changeRoom(info);
  refund(r_gold);
  showNotices();
}

}  // namespace Net::WebSocket

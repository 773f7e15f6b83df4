#include "net/requests/conquest_messages.h"

#include "app/game_master.h"
#include "core/ui/ui_view_manager.h"
#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "net/requests/reply_rules.h"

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

void refund(int gold) {
  expect(gold >= 0, "no refund");
  UserData::Instance()->IncResouce(RecordTypes::Place::None, AddResourceData().AddGold(gold), "");
}

void showNotices() {
  PopupAlarmManager::Instance()->PushClickSchool();
  showNotice();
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
  expect(ConquestPartyManager::isRank(rank), "no such rank");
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

#include "community/clan/clan_requests.h"

#include "community/clan/clan_data.h"
#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"
#include "lobby/alarms/popup_alarm_manager.h"

void ClanIntroduce::Succeed() {
  ClanData& own = *ClanData::Instance();
  if (clan && clan->name == own.clan_name && clan->master_nickname == UserData::Instance()->Nickname)
    own.SetClanJoinWaitCount(int(wait_user_list.size()));
}

void ClanCreate::Succeed() {
  UserData::Instance()->DecGold(ClanData::CLAN_CREATE_PRICE);
  ClanData::Instance()->setClanData(name, UserData::Instance()->Nickname, false);
}

void ClanAttendanceReward::Succeed() {
  UserData::Instance()->IncResouce(RecordTypes::Place::ClanAttendance, AddResourceData().AddGold(r_gold), "");
  announceLessons();
}

void ClanMissionReward::Request(int mission, const Callback& callback) {
  ClanMissionReward record;
  record.rewarded = mission;
  Post({}, callback, record);
}

void ClanMissionReward::Succeed() {
  UserData::Instance()->IncResouce(RecordTypes::Place::ClanMission, AddResourceData().AddBallSuper(r_ball_super),
                                   std::to_string(rewarded));
  announceLessons();
}

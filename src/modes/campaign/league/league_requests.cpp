#include "modes/campaign/league/league_requests.h"

#include "core/tables/text_numbers.h"
#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/date.h"
#include "events/event_record.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "services/google_play_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using Source = RecordTypes::Place;

namespace {

int localHour(int utcHour) {
  return (Date::utcNow().startOfDay() + std::chrono::hours(utcHour)).toLocal().parts().hour;
}

const TextNumber closes("leagueCloses", [] { return localHour(0); }), opens("leagueOpens", [] { return localHour(1); });

}  // namespace

void LeagueStanding::store() const { UserRecord::Instance()->UpdateLeague(l_rank, l_wp, l_try, l_box); }

void LeagueMain::Succeed() {
  store();
  int& firstPlaces = UserRecord::Instance()->TotalLeagueOne;
  firstPlaces = l_o.value_or(firstPlaces);
}

void LeagueLineupAnalysis::Succeed() { UserData::Instance()->DecGold(c_gold); }

// Shows no notices yet: the result screen does so after it has shown a new grade.
void LeagueEnd::Succeed() {
  expect(areParallel(rank_list.rank, rank_list.wp, rank_list.nickname), "a table with gaps");
  HttpAgent::INC_PACKET_NUMBER();
  UserData::Instance()->UpdateExp(user_exp);
  UserData::Instance()->IncResouce(
      Source::League, AddResourceData().AddGold(r_gold).AddBall(r_ball).AddMod(r_mod_id).AddItem(r_item_id), "");
  UserRecord& record = *UserRecord::Instance();
  record.SetTotalLeague(t_l, t_l_w, t_l_k, t_l_d);
  record.SetDailyLeague(d_l, d_l_w);
  store();
  record.UpdateResearchClearLeague();
  noteLessonsAndResearch();
  EventRecord::Instance()->UpdateWordEventMissionCount(0, 1, 0, 0);
  GooglePlayManager::Instance()->Leaderboard->ReportLeaderBoard(GooglePlayLeaderboard::Kind::league, t_l_w);
  EventRecord::Instance()->AddCountAprilFool(EventFoolsDay::LEAGUE);
}

void LeagueEnd::Failed() {
  WarnOfError(*this);
  TutorialManager::Instance()->resume();
}

void LeagueReward::Succeed() {
  AddResourceData gained;
  gained.AddGold(r_gold).AddChip(r_chip).AddMod(r_mod_id).AddSpray(r_spray_id).AddItem(r_item_id);
  UserData::Instance()->IncResouce(Source::LeagueBox, gained, "1");
  UserRecord::Instance()->UpdateLeagueBox(l_box);
  UserRecord::Instance()->UpdateOpenCount(0, 0, 1, 0);
  noteLessonsAndResearch();
}

void FriendlyEnd::Succeed() {
  HttpAgent::INC_PACKET_NUMBER();
  TutorialManager::Instance()->resume();
}

void FriendlyEnd::Failed() {
  WarnOfError(*this);
  TutorialManager::Instance()->resume();
}

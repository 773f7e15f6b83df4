#include "modes/campaign/world/world_requests.h"

#include "data/player/add_resource_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "events/event_record.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "modes/campaign/world/world_stage.h"
#include "services/google_play_manager.h"
#include "tutorial/tutorial_manager.h"

using engine::format;
using Place = RecordTypes::Place;

namespace {

void add(AddResourceData& gained, std::string_view kind, int value) {
  if (kind == "r_hero_id") gained.AddHero(value);
  if (kind == "r_gold") gained.AddGold(value);
  if (kind == "r_chip") gained.AddChip(value);
  if (kind == "r_spray_id") gained.AddSpray(value);
  if (kind == "r_mod_id") gained.AddMod(value);
  if (kind == "r_item_id") gained.AddItem(value);
}

}  // namespace

void StageEnd::Succeed() {
  const TableRow<StageDataScript> stage = StageDataScript::GET(stage_id);
  expect(stage && stage_now >= 1 && stage->challengeAt(stage_now) <= StageDataScript::CHALLENGE_MAX, "no such stage");
  HttpAgent::INC_PACKET_NUMBER();
  credit();
  UserRecord& record = *UserRecord::Instance();
  record.SetTotalWorld(t_w, t_w_w, t_w_k, t_w_d);
  record.SetTotalWorldChallenge(t_w_c, t_w_c_w, t_w_c_k, t_w_c_d);
  record.SetDailyWorld(d_w, d_w_w);
  TutorialManager::Instance()->resume();
  if (s_f) creditFirstClear();
  noteMissions();
  storeMissions();
  record.SetDailyDefenceMax(a_c_c);
  record.SetDailySummonMax(a_c_c);
  announceLessons();

  EventRecord& events = *EventRecord::Instance();
  events.UpdateWordEventMissionCount(1, 0, 0, 0);
  GooglePlayManager::Instance()->Leaderboard->ReportLeaderBoard(GooglePlayLeaderboard::Kind::world, t_w_w + t_w_c_w);
  events.AddCountAprilFool(EventFoolsDay::WORLD);
  events.UpdateReviewQuestionEnable();
}

void StageEnd::Failed() {
  WarnOfError(*this);
  TutorialManager::Instance()->resume();
}

std::string StageEnd::getStageValue(int stageId, int stageNow) {
  const TableRow<StageDataScript> stage = StageDataScript::GET(stageId);
  return std::to_string(stage ? WorldStage::GetStageProgressInt(*stage, stageNow) : 0);
}

void StageEnd::credit() const {
  UserData& user = *UserData::Instance();
  user.SetStageNow(stage_id, stage_now);
  if (s_f) user.SetCompleteChallenge(stage_id, StageDataScript::GET(stage_id)->challengeAt(stage_now));
  user.UpdateExp(user_exp);
  AddResourceData gained;
  gained.AddGold(r_gold).AddBall(r_ball).AddMod(r_mod_id).AddItem(r_item_id).AddSpray(r_spray_id);
  user.IncResouce(Place::World, gained, format("{0},{1}", stage_id, getStageValue(stage_id, stage_now)));
}

void StageEnd::creditFirstClear() const {
  const int percent = WorldStage::GetStageProgressInt(*StageDataScript::GET(stage_id), stage_now);
  UserData::Instance()->IncResouce(Place::WorldFirstClear, AddResourceData().AddBallSuper(r_ball_super),
                                   format("{0},{1}", stage_id, percent));
  PopupAlarmManager::Instance()->PushStage(percent, stage_id);
}

// Comes before the new counts are stored, as the notices compare them with the old ones.
void StageEnd::noteMissions() {
  PopupAlarmManager& alarms = *PopupAlarmManager::Instance();
  for (int slot = 0; const std::optional<WorldMission>* told : missionSlots()) {
    if (*told) alarms.PushWorldMission(UserRecord::Instance()->GetCompleteWorldMissionNPC(slot, (*told)->c));
    ++slot;
  }
  alarms.PushMission(d_w, d_w_w, 0, 0, 0, 0, 0, 0);
  alarms.PushResearch();
}

void StageReward::Succeed() {
  expect(areParallel(kind, value), "rewards without their values");
  UserData::Instance()->StageSuperballReward(stage_id);
  AddResourceData gained;
  for (std::size_t i = 0; i < kind.size(); ++i) add(gained, kind[i].value_or(""), value[i]);
  UserData::Instance()->IncResouce(Place::StageRandomBall, gained, "");
  storeMissions();
  announceLessons();
}

void ChallengeLevel::store() const { UserData::Instance()->SetStageUpgradeOrDowngrade(stage_id, stage_now); }

void StageWeeklyMissionReward::Succeed() {
  UserRecord::Instance()->UpdateWorldMissionReward(mission_id);
  UserData::Instance()->IncResouce(Place::StageWeekMission, AddResourceData().AddGold(r_gold).AddChip(r_chip),
                                   std::to_string(mission_id));
  announceLessons();
}

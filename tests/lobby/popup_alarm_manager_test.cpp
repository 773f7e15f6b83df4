#include "lobby/alarms/popup_alarm_manager.h"

#include "app/game_master.h"
#include "core/base/file_in_output.h"
#include "data/player_test.h"
#include "data/tables/stage_data_script.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "lobby/alarms/popup_alarm.h"

using namespace engine;

struct PopupAlarmManagerTest : PlayerTest {
  PopupAlarmManagerTest() {
    login();
    GameMaster::Instance()->isLoadingComplete = true;
  }
  ~PopupAlarmManagerTest() override { setWallClock({}); }

  static PopupAlarmManager& alarms() { return *PopupAlarmManager::Instance(); }
  static void restart() { destroy(alarms().object()); }
  static std::string ownFile() { return "Alarm" + RecordData::getUserCode() + ".json"; }
  static bool takeWaiting() { return std::exchange(alarms().NowShowData, std::nullopt).has_value(); }

  // Replaces the daily missions by a single one, which is completed by winning battles on the world map.
  TableRow<MissionScript> giveMission() {
    const auto mission = *std::ranges::find(MissionScript::GET_LIST(), MissionScript::WORLD_WIN, &MissionScript::Kind);
    record.UpdateMission(mission->ID, 0, 0, 0, 0, 0, 0, 0);
    return mission;
  }
  static void pushWins(int wins) { alarms().PushMission(wins, wins, 0, 0, 0, 0, 0, 0); }
};

TEST_F(PopupAlarmManagerTest, MissionIsAnnouncedOnceADay) {
  const auto mission = giveMission();
  alarms().UpdateMissionTime(1000);
  pushWins(mission->Goal - 1);
  EXPECT_FALSE(takeWaiting());
  pushWins(mission->Goal);
  alarms().Show(0, true);
  EXPECT_NE(findFirst<PopupAlarm>()->TitleText->text().find(mission->GetTitle()), std::string::npos);

  restart();
  alarms().UpdateMissionTime(1000);
  pushWins(mission->Goal);
  EXPECT_FALSE(takeWaiting());
  alarms().UpdateMissionTime(2000);
  pushWins(mission->Goal);
  EXPECT_TRUE(alarms().NowShowData);
  alarms().UpdateMissionTime(3000);
  EXPECT_FALSE(takeWaiting()) << "its day is over";
}

TEST_F(PopupAlarmManagerTest, LastNoticeWaitsForFreeScreen) {
  PopupAlarm::SHOW({}, "another", "", false, {});
  alarms().PushWorldMission(WorldMissionScript::ANN);
  alarms().PushStage(100, 1);
  alarms().Show(0, true);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 1);
  GameMaster::Instance()->LoadedScene = GameMaster::STAGE;
  app->runFor(6);
  EXPECT_EQ(findFirst<PopupAlarm>()->TitleText->text().find(StageDataScript::GET(1)->Name), 0u);
  app->runFor(6);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 0);

  alarms().PushStage(100, 9999);
  alarms().Show(0, true);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 0);
  GameMaster::Instance()->LoadedScene = GameMaster::WARISLAND_DEFENCE;
  alarms().PushStage(100, 1);
  alarms().Show(0, true);
  EXPECT_FALSE(findFirst<PopupAlarm>()->Okbutton->interactable());
}

TEST_F(PopupAlarmManagerTest, WeekEndsOnSunday) {
  for (const auto& [day, isNew] : {std::pair(18, true), {19, false}, {20, false}, {21, true}}) {
    setWallClock([today = day] { return Date(2026, 12, today, 23, 59); });
    alarms().PushWeeklyReward();
    EXPECT_EQ(takeWaiting(), isNew) << day;
  }
  EXPECT_TRUE(alarms().IsComplete(PopupAlarmManager::WEEKLY_REWARD, 261220));
  EXPECT_TRUE(alarms().IsComplete(PopupAlarmManager::WEEKLY_REWARD, 261227));
}

TEST_F(PopupAlarmManagerTest, RankingRewardIsAnnouncedOnlyWhileUnclaimed) {
  user.monthly_reward = true;
  alarms().PushWeeklyReward();
  alarms().Show(0, true);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 0);
  alarms().PushMonthlyReward();
  alarms().Show(0, true);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 1);
}

TEST_F(PopupAlarmManagerTest, ClaimedRewardIsNotAnnounced) {
  alarms().PushResearch();
  ASSERT_TRUE(alarms().NowShowData);
  record.AddResearch(alarms().NowShowData->data1);
  alarms().Show(0, true);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 0);
  alarms().NowShowData = {PopupAlarmManager::CLICK_SCHOOL, 2};
  record.AddRewardSchoolID(2);
  alarms().Show(0, true);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 0);
  pushWins(giveMission()->Goal);
  ASSERT_TRUE(alarms().NowShowData);
  record.completeMission(0);
  alarms().Show(0, true);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 0);
}

TEST_F(PopupAlarmManagerTest, OldFileIsMigratedAndDamagedOneKept) {
  FileInOutput::writeStringToFile(R"({"researchList":[7]})", "Alarm.json");
  EXPECT_TRUE(alarms().IsComplete(PopupAlarmManager::RESEARCH, 7));
  EXPECT_FALSE(FileInOutput::readStringFromFile("Alarm.json"));
  restart();
  EXPECT_TRUE(alarms().IsComplete(PopupAlarmManager::RESEARCH, 7));

  restart();
  FileInOutput::writeStringToFile(R"({"researchList":[7)", ownFile());
  EXPECT_FALSE(alarms().IsComplete(PopupAlarmManager::RESEARCH, 7));
  EXPECT_EQ(FileInOutput::readStringFromFile(ownFile() + ".damaged-1"), R"({"researchList":[7)");
}

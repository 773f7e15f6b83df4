// Weekly missions and explorations on the world map.
#include "data/player/account_events.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "modes/campaign/exploration/hero_list_for_exploration.h"
#include "modes/campaign/exploration/world_exploration_info.h"
#include "modes/campaign/world/event_stage.h"
#include "modes/campaign/world/world_mission_info.h"
#include "server/account.h"
#include "tour/unreliable_network.h"
#include "world_map_test.h"

using namespace engine;

namespace {

struct MapErrandsTest : WorldMapTest {
  std::atomic<int> hoursLater = 0;
  MapErrandsTest() {
    setWallClock(
        [this] { return Date(2026, 6, 10, 12) + std::chrono::hours(hoursLater) + std::chrono::seconds(hoursLater); });
  }
  ~MapErrandsTest() override { app.reset(), stopServer(), setWallClock({}); }

  // Of the race history, only Oda can go exploring: Corvin's tech and Pell's rank are too low, and the others are in a
  // line-up.
  void openExploration(int gold) {
    open(
        0, prepared::allHeroes() + prepared::heroesAt(30, 30) + [=](Account& account) {
          account.gold = gold;
          account.hero(4).t = 29;
          for (HeroInfo& hero : account.hero_info)
            if (hero.id > 12) hero.r = 1;
        });
    go("Explorations/History");
  }
  static EventStage& marker(int index) { return *world().EventStages.at(std::size_t(index)); }
};

}  // namespace

TEST_F(MapErrandsTest, MarkerOffersBallThenMission) {
  open(1);
  go("People/Ann");
  EXPECT_NE(takeBoxText().find(StageDataScript::GET(3)->Name), std::string::npos);
  EXPECT_TRUE(marker(0).SuperballEffect->active());
  go("People/Spark", 6);
  back(1);
  EXPECT_TRUE(stored().stage_info.at(0).stage_reward);
  EXPECT_TRUE(marker(0).IconPlaying->activeInTree());

  go("People/Spark");
  EXPECT_TRUE(isShown("RunningText"));
  EXPECT_FALSE(marker(1).RestEffect->active());
  const WorldMission mission = UserRecord::Instance()->GetWorldMission(0);
  UserRecord::Instance()->UpdateWorldMission(0, {.i = mission.i, .c = 1000});
  UserData::Instance()->UpdateData(), wait();
  EXPECT_TRUE(isShown("ReceiveButton")) << "a battle's result may come this late";
  UserRecord::Instance()->UpdateWorldMission(0, {});
  back();
  EXPECT_FALSE(marker(0).WeekMissionIcon->active()) << "a mission that is gone isn't kept";
  EXPECT_TRUE(marker(1).RestEffect->active());
}

TEST_F(MapErrandsTest, OpenedBallsShowTheirRewards) {
  open(3);
  go("People/Spark", 6);
  EXPECT_FALSE(stored().stage_info.at(2).stage_reward);
  back(1);
  go("People/Ann", 6);
  EXPECT_TRUE(stored().stage_info.at(2).stage_reward);
}

TEST_F(MapErrandsTest, OpenedBallDisappearsAfterLateReply) {
  open(1);
  const SlowNetwork line(4);
  ASSERT_EQ(press("People/Spark"), "");
  for (const View view : {View::main, View::world}) {
    view == View::main ? UIViewManager::Instance()->GoMain() : UIViewManager::Instance()->GoView(view);
    app->runFor(1.5f);
  }
  EXPECT_TRUE(marker(0).SuperballEffect->active());
  wait(4);
  EXPECT_FALSE(marker(0).SuperballEffect->active());
}

TEST_F(MapErrandsTest, MissionPaysShownReward) {
  open(15, [](Account& account) {
    for (int stage = 1; stage <= 10; ++stage) account.stage(stage).s_f = {1, 1};
    account.stage(1).stage_reward = true;
    account.day = int(Date::utcNow().toUnix() / 86400);
    account.worldMissions.assign(6, {});
    account.worldMissions[0] = {.i = 2, .c = 10};
    account.gold = 0;
  });
  EXPECT_TRUE(marker(0).IconBox->active());
  go("People/Spark");
  EXPECT_EQ(textAt("ChallengeLevel"), "102%");
  EXPECT_EQ(textAt("RewardGold"), "50,000");
  go("ReceiveButton");
  EXPECT_EQ(UserData::Instance()->Gold, 50'000);
  EXPECT_TRUE(marker(0).IconFinish->active());
  EXPECT_FALSE(isShown("ReceiveButton"));
}

// The heroes are strong, because the mission's monsters, the Stoppers, first appear in stage 7.
TEST_F(MapErrandsTest, BattlesCompleteMissionAndMondayRenewsIt) {
  constexpr int joe = 3, stoppers = 7;
  open(
      9, prepared::heroesAt(60, 60) + [](Account& account) {
        account.stage(9).stage_reward = true;
        account.day = int(Date::utcNow().toUnix() / 86400);
        account.worldMissions.assign(6, {});
        account.worldMissions[joe] = {.i = stoppers, .c = 19};
      });
  world().OnClickStageId(7);
  go("BattleButton", 0);
  ASSERT_TRUE(app->runUntil([] { return isShown("exitButton"); }, 400));
  wait(3), go("exitButton");
  ASSERT_TRUE(app->runUntil([] { return findFirst<WorldView>() && master().isLoadingComplete; }));
  wait(2);
  EXPECT_TRUE(marker(joe).IconBox->activeInTree());
  marker(joe).OnClick(), wait();
  go("ReceiveButton");
  EXPECT_TRUE(marker(joe).IconFinish->activeInTree());

  hoursLater = 5 * 24;
  enterLobby();
  go("Battles/World");
  EXPECT_TRUE(marker(joe).IconPlaying->activeInTree());
}

TEST_F(MapErrandsTest, ExplorationPaysAfterWindowCloses) {
  openExploration(39'999);
  EXPECT_EQ(world().worldExplorationInfo->herolist->GetHeroesCount(), 1);
  go("Content/oda");
  EXPECT_NE(press("Choice/Far"), "");
  go("Choice/Near"), go("Answers/Yes");
  EXPECT_TRUE(world().ExplorationOnEffect[0]->active());
  go("Content/oda");
  EXPECT_TRUE(isShown("Away/Stop"));

  hoursLater = 1;
  wait(1.5f);
  EXPECT_TRUE(isShown("Content/oda/WorkReward"));
  ASSERT_EQ(press("Back/Collect"), "");
  world().InitForTutorial();
  wait();
  EXPECT_EQ(UserData::Instance()->Chip, stored().chip);
  EXPECT_EQ(stored().school_record_info.HistoryExplorationCount, 1);
  EXPECT_FALSE(HeroData::GET(3)->IsWork());
  EXPECT_FALSE(world().ExplorationRewardEffect[0]->active());
}

TEST_F(MapErrandsTest, ExplorerCanBeCalledBack) {
  openExploration(45'000);
  go("Content/oda");
  look("exploration-choice");
  EXPECT_NE(textAt("Choice/Far/Finds").find("480 chips"), std::string::npos);
  go("Choice/Far");
  EXPECT_NE(textAt("StartQuestion/Words").find("40,000 gold"), std::string::npos);
  go("Answers/Yes");
  go("Away/Stop"), go("Answers/No"), go("Away/Stop"), go("Answers/Yes");
  EXPECT_FALSE(stored().isExploring(3));
  EXPECT_FALSE(isShown("HeroName"));
  EXPECT_TRUE(isShown("Place0"));

  go("Content/oda"), go("Choice/Near"), go("Answers/Yes"), go("Away/Stop");
  hoursLater = 1;
  go("Answers/Yes");
  EXPECT_TRUE(isShown("Back/Collect")) << "nobody is called back who is here";
}

TEST_F(MapErrandsTest, ReturnAfterDeviceSleepIsShown) {
  openExploration(40'000);
  go("Content/oda"), go("Choice/Far"), go("Answers/Yes");
  world().CloseExploration();
  hoursLater = 8;
  wait(31);
  EXPECT_TRUE(world().ExplorationRewardEffect[0]->active());
}

// Ways from a battle's result to the next battle or home, against the real server.
#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/factory_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/press.h"
#include "heroes/hero_face.h"
#include "lobby/ui_view_manager.h"
#include "online_test.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "server/account.h"
#include "tour/unreliable_network.h"

using namespace engine;

namespace {

constexpr int unbeatable = 25;  // rank and tech that always win the first stage
constexpr float longestBattle = 400;

struct ResultRoadTest : OnlineTest {
  ~ResultRoadTest() override {
    app.reset();
    FactoryManager::SetFactorMananger(nullptr);
    setTimeScale(1);
  }

  static GameMaster& master() { return *GameMaster::Instance(); }

  void logInStrong(const std::function<void(PlayerState&)>& prepare = {}) {
    logIn("Rowan", [&prepare](PlayerState& account) {
      for (HeroInfo& hero : account.hero_info) hero.r = hero.t = unbeatable;
      if (prepare) prepare(account);
    });
    ask<TimeUpdate>();  // as the lobby does
  }
  static void startStage(int stage) {
    master().SetSelectedStage(stage);
    master().SceneToWorld(true);
  }

  // Plays the next battle until its result screen opens.
  Ref<ResultUIManager> nextResult() {
    const auto opened = [this] {
      const Ref<ResultUIManager> now = battle::hub() ? battle::hub()->ResultUIManager : nullptr;
      if (!now || now == screen || !now->resultUiData) return false;
      screen = now;
      return true;
    };
    EXPECT_TRUE(app->runUntil(opened, longestBattle)) << log.all() << takeBoxText();
    HttpAgent::INIT_TIME_CHECK();  // request intervals use the wall clock, which hardly advances during a test's battle
    app->runFor(1.5f);
    return screen;
  }
  bool arrivesAt(View view) {
    return app->runUntil([view] {
      return master().LoadedScene == GameMaster::UIFLOW && !master().LoadingPanel->active() &&
             UIViewManager::Instance() && UIViewManager::Instance()->NowView() == view;
    });
  }
  static std::string label(const Ref<Button>& button) { return button->object().getInChildren<Text>()->text(); }

  Ref<ResultUIManager> screen;
};

}  // namespace

TEST_F(ResultRoadTest, VictoryLeadsToNextPartAndHome) {
  logInStrong();
  const int goldBefore = stored().gold;
  startStage(1);
  ASSERT_TRUE(nextResult()->resultUiData->isWin);
  EXPECT_EQ(screen->RewardGold->find("Text")->get<Text>()->text(), written(stored().gold - goldBefore));
  EXPECT_EQ(label(screen->startButton), "Keep fighting");
  EXPECT_FALSE(screen->occupyButton->object().active());

  EXPECT_EQ(press("startButton"), "");
  screen->ReturnMain();  // ignored: the second press comes too soon
  ASSERT_TRUE(nextResult());
  EXPECT_EQ(master().SelectedStageNow, 2);
  EXPECT_EQ(stored().record_info.TotalWorldWin, 2);

  EXPECT_EQ(press("homeButton"), "");
  EXPECT_TRUE(arrivesAt(View::main));
  EXPECT_EQ(UserData::Instance()->Gold, stored().gold);
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultRoadTest, CompletedStageCanBeRepeatedOrLeft) {
  logInStrong([](PlayerState& account) { account.stage(1).stage_now = StageDataScript::GET(1)->SubStageCount; });
  startStage(1);
  for (int battle = 1; battle <= 2; ++battle) {
    EXPECT_EQ(label(nextResult()->startButton), "Fight again");
    expectAccountsMatch();
    EXPECT_EQ(press(battle == 1 ? "startButton" : "exitButton"), "");
  }
  EXPECT_TRUE(arrivesAt(View::world));
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultRoadTest, RefusedVictoryDoesNotCompleteStage) {
  logInStrong([](PlayerState& account) { account.stage(1).stage_now = StageDataScript::GET(1)->SubStageCount; });
  startStage(1);
  ASSERT_TRUE(app->runUntil([this] { return storedAccount().battle.has_value(); }));
  prepareAccount("Rowan", [](Account& account) { account.battle.reset(); });
  EXPECT_TRUE(nextResult()->resultUiData->isWin);
  EXPECT_FALSE(UserData::Instance()->IsCompletedStage(1));
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG("21"));
}

TEST_F(ResultRoadTest, DefeatCanBeRetriedOrLeft) {
  constexpr int tooHard = 12, challenged = 11;
  logIn("Rowan", [](PlayerState& account) {
    account.l_world = {1, 0, 0, 0, 0};
    for (int stage = 1; stage < tooHard; ++stage)
      account.stage(stage).stage_now = StageDataScript::GET(stage)->progressAt(0);
    ++account.stage(challenged).stage_now;
  });
  startStage(tooHard);
  ASSERT_FALSE(nextResult()->resultUiData->isWin);
  EXPECT_TRUE(screen->DefeatPanel->active() && !screen->RewardsPanel->active());
  EXPECT_EQ(screen->resultImage->sprite(), screen->loseSprite);
  EXPECT_EQ(screen->unitImages[0]->material(), screen->grayscale);

  EXPECT_EQ(press("startButton"), "");
  ASSERT_TRUE(nextResult());
  EXPECT_EQ(master().SelectedStageNow, 1);
  EXPECT_EQ(stored().record_info.TotalWorld, 2);
  EXPECT_EQ(stored().record_info.TotalWorldWin, 0);

  input().feedKeyDown(Key::Escape);
  input().feedKeyUp(Key::Escape);
  EXPECT_TRUE(arrivesAt(View::world));

  startStage(challenged);
  ASSERT_TRUE(nextResult());
  EXPECT_TRUE(master().IsChallenge);
  EXPECT_FALSE(UserData::Instance()->IsCompleteChallenge(challenged, 1));
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultRoadTest, NoticeLeavesAfterEquippingEnds) {
  constexpr int rareMod = 201, legendaryMod = 301;
  logIn("Rowan", prepared::heroesAt(20, 10) + prepared::owning(Goods().AddMod({rareMod, legendaryMod})));
  startStage(1);
  const auto hasBegun = [] {
    return battle::hub()->gameTimeManager && battle::hub()->gameTimeManager->IsBattleStart();
  };
  ASSERT_TRUE(app->runUntil([] { return !master().isLoadingComplete; }));
  ASSERT_TRUE(app->runUntil([] { return master().isLoadingComplete; }));
  ASSERT_TRUE(app->runUntil(hasBegun));
  battle::play()->DefeatBlueTeam();
  nextResult();
  for (const char* button : {"AutoEquipButton", "Improve0"}) {
    EXPECT_EQ(press(button), "");
    app->runFor(1);
  }
  const SlowNetwork line(2);
  EXPECT_EQ(press("StartAutoEquipButton"), "");
  master().ToMission(0);
  EXPECT_TRUE(arrivesAt(View::mission));
  for (const int mod : {rareMod, legendaryMod}) EXPECT_EQ(Account::count(storedAccount().mod_info, mod), 0) << mod;
}

TEST_F(ResultRoadTest, RunContinuesAndCanBeRepeated) {
  logInStrong();
  master().IncRetry(LineupManager::WORLD);
  master().IncRetry(LineupManager::WORLD);
  startStage(1);
  EXPECT_EQ(nextResult()->autoRetryText->text(), "Next battle in 2 s · 2 to go");
  EXPECT_EQ(nextResult()->autoRetryText->text(), "Next battle in 2 s · 1 to go");
  EXPECT_EQ(nextResult()->resultUiData->repeatCount, 3);
  EXPECT_EQ(label(screen->occupyButton), "More battles +3");
  EXPECT_EQ(label(screen->startButton), "Fight again");
  app->runFor(5);
  EXPECT_EQ(stored().record_info.TotalWorldWin, 3);
  EXPECT_FALSE(isInBattle());

  EXPECT_EQ(press("occupyButton"), "");
  app->runFor(1);
  EXPECT_EQ(findFirst<PopupMessage>()->Desc->text(), "Fight 3 battles in a row?");
  EXPECT_EQ(press("YesButton"), "");
  EXPECT_EQ(nextResult()->resultUiData->repeatCount, 1);
  EXPECT_EQ(screen->startButtonFaceImage->sprite(), HeroFace::GET_FACE_SPRITE("firstblot")) << "a middle boss";

  EXPECT_EQ(press("exitButton"), "");  // during the countdown
  EXPECT_TRUE(arrivesAt(View::world));
  EXPECT_EQ(stored().record_info.TotalWorld, 4);
  EXPECT_FALSE(isInBattle());
  EXPECT_EQ(master().GetRetryCount(LineupManager::WORLD), 0);
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultRoadTest, DecliningRunAllowsSingleBattle) {
  logInStrong();
  master().IncRetry(LineupManager::WORLD);
  startStage(1);
  nextResult();
  nextResult();
  EXPECT_EQ(press("occupyButton"), "");
  app->runFor(1);
  EXPECT_EQ(press("NoButton"), "");
  app->runFor(1);
  EXPECT_EQ(press("startButton"), "");
  EXPECT_TRUE(app->runUntil([] { return !master().isLoadingComplete; }, 5)) << takeBoxText();
  EXPECT_EQ(master().GetLastRetryCount(), 0);
}

TEST_F(ResultRoadTest, BattlesAfterMidnightCountForNewDay) {
  logInStrong();
  const auto passMidnight = [] {
    const Date tomorrow = UserData::Instance()->StandardTime + fromSeconds(60);
    setWallClock([tomorrow] { return tomorrow; });
  };
  const auto today = [this] { return std::pair(stored().record_info.DailyWorld, UserRecord::Instance()->DailyWorld); };
  master().IncRetry(LineupManager::WORLD);
  startStage(1);
  nextResult();
  EXPECT_EQ(today(), std::pair(1, 1));
  passMidnight();
  nextResult();
  EXPECT_EQ(today(), std::pair(1, 1)) << "of a run";
  passMidnight();
  EXPECT_EQ(press("startButton"), "");
  nextResult();
  EXPECT_EQ(today(), std::pair(1, 1)) << "one by one";
  EXPECT_EQ(stored().record_info.TotalWorld, 3);
  EXPECT_EQ(press("homeButton"), "");
  EXPECT_TRUE(arrivesAt(View::main));
  EXPECT_TRUE(app->runUntil([] { return bool(findObject("TodayAttendance")); })) << "the days' gifts";
}

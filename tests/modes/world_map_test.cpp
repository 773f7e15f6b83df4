#include "world_map_test.h"

#include "core/tables/lang.h"
#include "core/ui/memory_pool.h"
#include "core/ui/popup.h"
#include "core/ui/widgets/hold_to_repeat.h"
#include "data/player/hero_data.h"
#include "data/player/ranking_info.h"
#include "data/tables/stage_data_script.h"
#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/inspect.h"
#include "engine/ui/scroll_view.h"
#include "lobby/alarms/popup_alarm.h"
#include "modes/campaign/world/world_stage.h"
#include "modes/campaign/world/world_stage_info.h"
#include "tour/tutorial_driver.h"
#include "tour/unreliable_network.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

WorldStageInfo& info() { return *WorldMapTest::world().worldStageInfo; }
WorldStage& tile(int stage) { return *WorldMapTest::world().WorldStages.at(std::size_t(stage - 1)); }

std::string markOf(int stage) {
  std::string marks;
  for (const auto& mark : {tile(stage).WonMark, tile(stage).NextMark, tile(stage).LockImage})
    if (mark->active()) marks += mark->name;
  return marks;
}

}  // namespace

TEST_F(WorldMapTest, TilesShowProgressAndLocks) {
  open(3, [](PlayerState& account) {
    // The stages have three parts, so this is the first level of the challenge.
    account.stage(2).stage_now = account.stage(3).stage_now = 5;
    account.stage(2).s_f = {1};
    account.stage(4).stage_now = account.stage(5).stage_now = 2;
  });
  const std::tuple<int, const char*, const char*> tiles[] = {
      {1, "WonMark", "<color=#FF7900FF>100%</color>"},
      {2, "WonMark", "<color=#FF7900FF>101%</color>"},
      {3, "WonMark", "<color=#FF0000FF>101%</color>"},
      {4, "NextMark", "<color=#858585FF>33%</color>"},
      {5, "LockImage", ""},
  };
  for (const auto& [stage, mark, progress] : tiles) {
    EXPECT_EQ(markOf(stage), mark) << stage;
    EXPECT_EQ(tile(stage).Percent->text(), progress) << stage;
  }
  EXPECT_EQ(WorldStage::GetStageProgressHTML(*StageDataScript::GET(3)), "<color=#CA1818FF>101%</color>");
  look("world-map");
  EXPECT_EQ(log.all(), "");
}

TEST_F(WorldMapTest, OnlySelectedOpenStageCanStart) {
  open();
  EXPECT_NE(press("BattleButton"), "");
  go("Stages/Stage2");
  EXPECT_TRUE(info().LockDesc->active());
  EXPECT_NE(info().LockDescText->text().find("The Torn Page"), std::string::npos);
  EXPECT_NE(press("BattleButton"), "");
  EXPECT_FALSE(startPanel().EnemyLineupButton->active());

  go("Stages/Stage1");
  EXPECT_EQ(info().Status->text(), "1~5");
  EXPECT_TRUE(startPanel().EnemyLineupButton->active());
  EXPECT_FALSE(startPanel().BattlePlusButton->active());
  EXPECT_EQ(faultsInSight(), std::vector<std::string>());
  EXPECT_EQ(log.all(), "");
}

TEST_F(WorldMapTest, BattleReturnsToItsStage) {
  open(1);
  go("Stages/Stage2");
  for (const bool isCompleted : {false, true}) {
    go("BattleButton", 0);
    ASSERT_TRUE(app->runUntil([] { return master().LoadedScene == GameMaster::STAGE && master().isLoadingComplete; }));
    EXPECT_EQ(master().SelectedStageID, 2);
    app->runFor(3);
    if (isCompleted) UserData::Instance()->SetStageNow(2, StageDataScript::GET(2)->progressAt(0));
    const Ref<PopupAlarm> invitation = PopupAlarm::SHOW_TOP_PARENT("Come along", "to the map", true, {});
    invitation->WaitTime = 60;
    master().SceneToStageView();
    ASSERT_TRUE(app->runUntil([] { return master().LoadedScene == GameMaster::UIFLOW && master().isLoadingComplete; }));
    EXPECT_EQ(UIViewManager::Instance()->NowView(), View::world);
    EXPECT_NEAR(world().MapScroll->horizontal(), 1 / 15.f, 0.001f);
    EXPECT_TRUE(info().isOpen());
    EXPECT_NE(info().Title->text().find("Dog-Ear Wood"), std::string::npos);
    EXPECT_TRUE(startPanel().startButton->isUsable());
    EXPECT_EQ(invitation->object().rectangle()->anchoredPosition(),
              findObject("NoticePlace")->rectangle()->anchoredPosition());
    invitation->SetOff();
  }
}

TEST_F(WorldMapTest, MapAndSelectionAreKept) {
  open(2);
  world().MapScroll->setHorizontal(0.7f);
  world().OnClickStageId(2);
  go("BackButton");
  go("Battles/World", 2);
  EXPECT_NEAR(world().MapScroll->horizontal(), 0.7f, 0.01f);
  EXPECT_TRUE(info().isOpen());
  EXPECT_TRUE(startPanel().startButton->isUsable());
}

TEST_F(WorldMapTest, ExplorationKeepsSelectedStage) {
  open();
  for (const char* button : {"Stages/Stage1", "DropItemButton", "Explorations/History"}) go(button);
  EXPECT_FALSE(isShown("DropPopup")) << "it would cover the explorers";
  back();
  EXPECT_TRUE(info().isOpen());
  EXPECT_TRUE(startPanel().startButton->isUsable());
  EXPECT_FALSE(isShown("world/Hint")) << "the enemies are in its place";
}

TEST_F(WorldMapTest, CompletedStageCanRepeatTenTimes) {
  open(2);
  go("Stages/Stage2");
  EXPECT_NE(press("BattleMinusButton"), "");
  for (int i = 0; i < 9; ++i) go("BattlePlusButton", 0);
  EXPECT_EQ(startPanel().BattleCountText->text(), "10");
  EXPECT_NE(press("BattlePlusButton"), "") << "ten are the most";
  go("BattleMinusButton", 0);
  EXPECT_TRUE(startPanel().BattlePlusButton->get<Button>()->isUsable());
  EXPECT_EQ(master().GetRetryCount(LineupManager::WORLD), 8);
  go("BattleButton", 2.5f);
  EXPECT_EQ(takeBoxText(), "Fight 9 battles in a row?");
  go("LineupButton", 2);
  back(2);
  EXPECT_EQ(startPanel().BattleCountText->text(), "1") << "the map has selected the stage again";

  startPanel().BattlePlusButton->get<HoldToRepeat>()->onPointerDown({});
  app->runFor(0.2f);
  info().Close();  // by the back key, while the button is held
  app->runFor(2);
  EXPECT_EQ(master().GetRetryCount(LineupManager::WORLD), 1);
}

TEST_F(WorldMapTest, StepsToNeighboursMoveMap) {
  open(2);
  world().MapScroll->setHorizontal(0);
  go("Stages/Stage1");
  EXPECT_NE(press("Tabs/Prev"), "") << "this is the first story";
  go("Tabs/Next", 0.1f);
  go("Tabs/Next");
  EXPECT_EQ(master().SelectedStageID, 2);
  EXPECT_NEAR(world().MapScroll->horizontal(), 1 / 15.f, 0.001f);

  go("Tabs/Next", 0);
  go("BackButton");  // while the map moves
  go("Battles/World");
  go("Tabs/Next");
  EXPECT_EQ(master().SelectedStageID, 4);

  const auto swipe = [this](Vec2 from, float pixels) {
    input().feedPointerDown(from);
    app->frames(2);
    input().feedPointerUp(from + Vec2(pixels, 0));
    app->runFor(0.7f);
    return master().SelectedStageID;
  };
  const Vec2 onPanel(900, 400), onMap(400, 640);
  EXPECT_EQ(swipe(onPanel, 300), 4);
  EXPECT_EQ(swipe(onPanel, 301), 3);
  EXPECT_EQ(swipe(onPanel, -301), 4);
  EXPECT_EQ(swipe(onMap, -350), 4);
}

TEST_F(WorldMapTest, PanelReopenedWhileClosingStaysOpen) {
  open();
  go("Stages/Stage1");
  go("Head/Close", 0.1f);
  go("Stages/Stage2");
  EXPECT_TRUE(info().object().active());
  EXPECT_EQ(info().object().get<CanvasGroup>()->alpha, 1);
}

TEST_F(WorldMapTest, ChallengeLevelGoesUpAndDown) {
  open(1);
  go("Stages/Stage1");
  EXPECT_FALSE(info().DowngradeButton->object().active());
  go("UpgradeButton");
  EXPECT_EQ(stored().stage_info.front().stage_now, 5);
  EXPECT_EQ(tile(1).Percent->text(), "<color=#FF0000FF>101%</color>");
  EXPECT_EQ(info().Status->text(), "4~8");
  EXPECT_EQ(info().EnvDesc->text(), "Movement penalty <color=#CA1818FF>-3%</color>");
  EXPECT_TRUE(info().FirstClearPanel->active());
  UserData::Instance()->SetStageUpgradeOrDowngrade(1, 13);
  UserData::Instance()->SetCompleteChallenge(1, 9);
  UserData::Instance()->UpdateData();
  wait();
  EXPECT_FALSE(info().FirstClearPanel->active() || info().UpgradeButton->object().active()) << "the last, and won";
  go("DowngradeButton");
  EXPECT_FALSE(info().EnvPanel->active());
}

TEST_F(WorldMapTest, ShipsAndExplorationsFollowClock) {
  EXPECT_EQ(WorldView::treasureShipAt(Date(2024, 3, 1, 12)), 0);
  EXPECT_EQ(WorldView::treasureShipAt(Date(2024, 3, 11, 12)), 2);
  EXPECT_EQ(WorldView::treasureShipAt(Date(2024, 3, 31, 23)), 1);

  open();
  const Date end = Date::utcNow() + fromSeconds(30);
  HeroData::SET_EXPLORATION(0, 1, std::to_string(std::int64_t(end.toUnix())), 1);
  HeroData::SET_EXPLORATION(1, 2, "0", 1);  // back already, but the first of the race counts
  world().SetExplorationEffect();
  EXPECT_TRUE(world().ExplorationOnEffect[0]->active());
  EXPECT_FALSE(world().ExplorationOnEffect[1]->active());
  setWallClock([end] { return end; });
  app->runFor(31);
  EXPECT_FALSE(world().ExplorationOnEffect[0]->active());
  EXPECT_TRUE(world().ExplorationRewardEffect[0]->active());
}

// The battle's formulas use no other kinds of weather.
TEST_F(WorldMapTest, ChallengesHaveEffectiveWeather) {
  for (const auto& stage : StageDataScript::GET_LIST())
    EXPECT_TRUE(stage->Env >= StageDataScript::HOT && stage->Env <= StageDataScript::DUST) << stage->ID;
}

TEST_F(WorldMapTest, JoeIsReplacedByTombstone) {
  open(0,
       [](PlayerState& account) { std::erase(account.tutorial.complete_tutorial, TutorialScript::SORT::FIRST_JOE); });
  EXPECT_FALSE(world().Tombstone->active());
  go("JoeButton");
  EXPECT_EQ(TutorialManager::Instance()->getTutorialID(), int(TutorialScript::SORT::FIRST_JOE));
  EXPECT_FALSE(world().JoeButton->active());
  EXPECT_TRUE(world().TombstoneButton01->activeInTree());
  const auto placeOnMap = [](const SceneObject& figure) { return figure.rectangle()->anchoredPosition().x; };
  EXPECT_GT(placeOnMap(*world().Tombstone) - placeOnMap(*world().JoeButton), world().MapScroll->rectangle().width());
  TutorialManager::Instance()->close(true);
  world().MapScroll->setHorizontal(1);
  wait();
  look("end-of-the-road");
}

TEST_F(WorldMapTest, JoeCanBeMetLate) {
  using SORT = TutorialScript::SORT;
  open(8, [](PlayerState& account) {
    for (const SORT sort : {SORT::FIRST_JOE, SORT::FIRST_JOE2}) std::erase(account.tutorial.complete_tutorial, sort);
  });
  go("JoeButton");
  TutorialManager::Instance()->goNext();
  wait();
  EXPECT_FALSE(TutorialManager::Instance()->isPlayTutorial());
  go("BackButton");
  go("Battles/World");
  EXPECT_EQ(TutorialManager::Instance()->getTutorialID(), int(SORT::FIRST_JOE2));
}

TEST_F(WorldMapTest, StageTutorialStartsOnMap) {
  using SORT = TutorialScript::SORT;
  open(2, [](PlayerState& account) {
    for (const SORT sort : {SORT::FIRST_JOE2, SORT::WORLD_PLAY_3}) std::erase(account.tutorial.complete_tutorial, sort);
  });
  EXPECT_TRUE(TutorialManager::Instance()->isPlayTutorial());
  EXPECT_EQ(TutorialManager::tutorialInfo.play_tutorial, std::vector{int(SORT::FIRST_JOE2)});
}

TEST_F(WorldMapTest, FirstIslandVisitLeadsToClans) {
  using SORT = TutorialScript::SORT;
  open(3, [](PlayerState& account) {
    for (const SORT sort : {SORT::FIRST_JOE2, SORT::FIRST_WARISLAND, SORT::WORLD_PLAY_3})
      std::erase(account.tutorial.complete_tutorial, sort);
  });
  std::vector<int> steps;
  const auto follow = [&] { followTutorial(*app, [&](int step) { steps.push_back(step); }); };
  follow();
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::WarIsland);
  go("BackButton");
  go("Battles/World");
  follow();
  EXPECT_EQ(steps, (std::vector{3, 301, 4, 5}));
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::world) << "with the balls that are to be tapped";
}

TEST_F(WorldMapTest, RemovedTutorialStepOpensClans) {
  using SORT = TutorialScript::SORT;
  enterLobby(prepared::stagesCompleted(3) + [](PlayerState& account) {
    std::erase(account.tutorial.complete_tutorial, SORT::WORLD_PLAY_3);
    account.tutorial.play_tutorial = {501};
  });
  EXPECT_TRUE(isShown("ClanButtonLock"));
  go("Battles/World");
  followTutorial(*app, [](int step) { EXPECT_EQ(step, int(SORT::WORLD_PLAY_3)); });
  expectInLog("no step 501");
  go("BackButton", 1);
  EXPECT_FALSE(isShown("ClanButtonLock"));
  EXPECT_TRUE(stored().tutorial.isTutorialSort(SORT::WORLD_PLAY_3));
  EXPECT_EQ(stored().tutorial.play_tutorial, std::vector<int>());
}

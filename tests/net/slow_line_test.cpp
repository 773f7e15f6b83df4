// What the player does while the server still thinks.
#include "app/game_master.h"
#include "battle/chain/chain_attack_controller.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message_gm.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/base/date.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero/hero_slots.h"
#include "heroes/hero_face.h"
#include "heroes/inventory/mod_view.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "heroes/lineup/lineup_view.h"
#include "lobby/mail/notice_view.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/world/world_stage.h"
#include "modes/campaign/world/world_stage_info.h"
#include "modes/campaign/world/world_view.h"
#include "net/login/ui_data_manager.h"
#include "net/requests/hero_requests.h"
#include "net/requests/lineup_requests.h"
#include "net/requests/lobby_requests.h"
#include "net/requests/shop_requests.h"
#include "net/requests/world_requests.h"
#include "rules/drop_chances.h"
#include "screen_test.h"
#include "server/calendar.h"
#include "server/letters.h"
#include "server/play_test.h"
#include "tools/tour/account_differences.h"
#include "tools/tour/bad_line.h"

using namespace engine;

namespace {

struct SlowLineTest : ScreenTest {
  void expectNoDifferences() {
    for (const std::string& difference : accountDifferences(*game)) ADD_FAILURE() << difference;
  }
  // As a finger does it: where there is nothing to press, nothing happens.
  void tap(const std::string& button, float seconds = 0.7f) {
    lastProblem = press(button);
    app->runFor(seconds);
  }
  void tapEach(std::initializer_list<const char*> buttons, float seconds = 0.7f) {
    for (const char* button : buttons) {
      tap(button, seconds);
      EXPECT_EQ(lastProblem, "") << button;
    }
  }
  std::string lastProblem;
};

}  // namespace

TEST_F(SlowLineTest, TheButtonWaitsForTheReplyAndNothingIsPaidTwice) {
  enterLobby(prepared::rich() + prepared::stagesCompleted(8) + prepared::owning(Goods().AddMod(101, 8)));
  go("Menu/Research");
  go("Goal101/InfoButton");
  const Ref<Button> button = findShown("Goal101/ResearchButton")->get<Button>();
  const SlowLine line(3);
  tap("Goal101/ResearchButton", 2.5f);
  EXPECT_EQ(lastProblem, "");
  EXPECT_TRUE(button->isWaiting());
  look("waiting");
  tap("Goal101/ResearchButton", 0.1f);
  EXPECT_NE(lastProblem, "");
  wait(3);
  EXPECT_FALSE(button->isWaiting());
  EXPECT_EQ(PlayerState::count(stored().mod_info, 201), 1);
  EXPECT_EQ(boxText(), "");
  expectNoDifferences();
}

TEST_F(SlowLineTest, AQuestionLeavesTheButtonWaitingThatHasLedToIt) {
  enterLobby(prepared::rich() + prepared::owning(Goods().AddItem(101, 3)));
  go("Menu/Heroes", 2.5f);
  go("Content/maren");
  go("ItemSlot");
  go("Tile 0");
  const Ref<Button> button = findShown("EquipButton")->get<Button>();
  const SlowLine line(2);
  tap("EquipButton");
  EXPECT_EQ(lastProblem, "");
  tap("YesButton", 1);
  EXPECT_EQ(lastProblem, "");
  EXPECT_TRUE(button->isWaiting());
  wait();
  EXPECT_FALSE(button->isWaiting());
  expectNoDifferences();
}

TEST_F(SlowLineTest, ThePlayerKeepsWhatComesAfterTheScreenHasGone) {
  enterLobby(prepared::rich() + prepared::heroesAt(20, 20) + prepared::owning(Goods().AddMod(202).AddSkin(4)));
  {
    const SlowLine line(1);
    HeroData::GET(1)->RequestEquipMod(0, 202, [](bool) {});
    HeroEquipSkin::Request(1, 4, {});
  }
  openLobby();
  wait(2);
  EXPECT_EQ(HeroData::GET(1)->ModID[0], 202);
  EXPECT_EQ(HeroData::GET(1)->GetSkinID(), 4);
  expectNoDifferences();
}

TEST_F(SlowLineTest, AReviewMayBeRegisteredWhenItsWriterIsInABattle) {
  enterLobby(prepared::heroesAt(50, 50));
  UIViewManager::Instance()->GoView(View::hero);
  wait();
  go("RegisterCommentButton");
  EXPECT_EQ(typeText("CommentText", "Sturdy"), "");
  {
    const SlowLine line(2);
    tap("Publish");
    EXPECT_EQ(lastProblem, "");
    ASSERT_TRUE(loadScene("stage_1"));
  }
  wait(2);
  EXPECT_EQ(boxText(), "");
}

TEST_F(SlowLineTest, EachChangeOfALineupBuildsOnTheLast) {
  enterLobby(prepared::allHeroes() + prepared::lineup({1, 2, 3, 4, 5}));
  const auto team = [] {
    LineupManager::Ids ids;
    for (const auto& hero : LineupManager::Instance()->GetLineup(LineupManager::WORLD, true)) ids.push_back(hero->ID());
    return ids;
  };
  const SlowLine line(1);
  for (const auto& [slot, hero] : {std::pair{0, 9}, {1, 10}, {0, 11}})
    LineupManager::Instance()->SetLineup(LineupManager::WORLD, slot, slot + 1, hero, {});
  wait(4);
  EXPECT_EQ(team(), (LineupManager::Ids{11, 10, 3, 4, 5}));
  expectNoDifferences();
}

TEST_F(SlowLineTest, AChosenChainAttackOutlastsAChangeOfTheLineup) {
  enterLobby(prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::lineup({1, 4, 9, 2, 5}));
  const SlowLine line(2);
  HeroSetChainAttack::Request(LineupManager::WORLD, "1,5,9", {});
  for (const auto& [before, hero] : {std::pair{4, 3}, {3, 8}})
    LineupManager::Instance()->SetLineup(LineupManager::WORLD, 1, before, hero, {});
  wait(6);
  EXPECT_EQ(stored().lineup(LineupManager::WORLD), (LineupManager::Ids{1, 8, 9, 2, 5}));
  EXPECT_EQ(LineupManager::Instance()->GetChainAttack(LineupManager::WORLD), "1,5,9");
  expectNoDifferences();
}

TEST_F(SlowLineTest, TheChainAttackThatWasChosenLastCounts) {
  enterLobby(prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::lineup({1, 4, 9, 2, 5}));
  UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(LineupManager::WORLD));
  go("ChainAttack", 1);
  const auto rows =
      findFirst<ChainAttackController>()->object().getAllInChildren<ChainAttackController::ChainAttackSet>(
          SceneObject::Search::ActiveOnly);
  const SlowLine line(2);
  for (const std::size_t row : {1, 2}) {
    EXPECT_EQ(press(rows.at(row)->object().find("Apply")), "");
    app->runFor(0.7f);
  }
  wait(4);
  EXPECT_EQ(LineupManager::Instance()->GetChainAttack(LineupManager::WORLD), "4,2,9");
  expectNoDifferences();
}

TEST_F(SlowLineTest, TheFormationThatWasChosenLastCounts) {
  enterLobby([](PlayerState& account) { account.exp = 100'000; });
  UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(LineupManager::WORLD));
  wait(1);
  const SlowLine line(2);
  for (int i = 0; i < 2; ++i) {  // the second time it is the present one
    tapEach({"FormationButton", "FormationList/Formation1", "FormationList/Formation2"});
    wait(4);
    EXPECT_EQ(LineupManager::Instance()->GetFormation(LineupManager::WORLD), 2);
  }
  expectNoDifferences();
}

TEST_F(SlowLineTest, HeroesChosenOneAfterTheOtherFillALineupInOrder) {
  enterLobby(prepared::allHeroes() +
             [](PlayerState& account) { account.lineup(LineupManager::FRIENDLY) = LineupManager::Ids(5); });
  UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(LineupManager::FRIENDLY));
  wait(1);
  const SlowLine line(2);
  for (const char* hero : {"maren", "tobin", "tobin", "quill", "quill"}) {
    tap(std::string("Content/") + hero, 0.3f);
    EXPECT_EQ(lastProblem, "");
  }
  wait(5);
  EXPECT_EQ(stored().lineup(LineupManager::FRIENDLY), (LineupManager::Ids{1, 2, 9, 0, 0}));
  expectNoDifferences();
}

TEST_F(SlowLineTest, TheScreenBeforeShowsWhatWasChangedLast) {
  enterLobby(prepared::allHeroes() + prepared::lineup({1, 2, 3, 4, 5}) + prepared::owning(Goods().AddItem(101)));
  go("Menu/Heroes", 2.5f);
  go("Content/maren");
  const HeroSlots& slots = *findShown("Slots")->get<HeroSlots>();
  go("ItemSlot");
  go("Tile 0");
  const SlowLine line(3);
  tap("EquipButton");
  tap("YesButton");
  tap("BackButton", 1.5f);
  EXPECT_EQ(lastProblem, "");
  EXPECT_NE(slots.ItemName->text(), ItemScript::GET(101)->GetNameWithColor());
  wait();
  EXPECT_EQ(slots.ItemName->text(), ItemScript::GET(101)->GetNameWithColor());

  UIViewManager::Instance()->GoView(View::world, "");
  wait(1);
  LineupManager::Instance()->SetLineup(LineupManager::WORLD, 0, 1, 9, {});
  wait();
  const GameObject team = findFirst<HeroLineupController>()->LineupButton;
  EXPECT_EQ(team->child(4)->get<Image>()->sprite(), HeroFace::GET_FACE_SPRITE("quill"));
}

TEST_F(SlowLineTest, ALineupHearsOfABuildThatIsPutOnLate) {
  enterLobby(prepared::allHeroes() + prepared::heroesAt(50, 50) + prepared::lineup({1, 2, 3, 4, 5}) +
             prepared::owning(Goods().AddItem(201)));
  RecordManager::Instance()->SetScanInfo("Colophon", 1, "", 1, ScanHeroData(1, 201, {}));
  UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(LineupManager::WORLD));
  wait(1);
  const std::string before = textAt("LineupPanel/Power/PowerText");
  UIViewManager::Instance()->PushView(View::hero, "");
  wait(1);
  go("Content/maren");
  const SlowLine line(4);
  tapEach({"ScanInfoButton", "ScanInfoApplyButton", "YesButton", "BackButton"}, 1.5f);
  EXPECT_EQ(textAt("LineupPanel/Power/PowerText"), before);
  wait();
  EXPECT_EQ(HeroData::GET(1)->Item->ID, 201);
  EXPECT_NE(textAt("LineupPanel/Power/PowerText"), before);
}

TEST_F(SlowLineTest, TheInventoryHearsOfABuildThatIsPutOnLate) {
  enterLobby(prepared::heroesAt(50, 50) + prepared::owning(Goods().AddItem(101).AddMod({101, 201})));
  RecordManager::Instance()->SetScanInfo("Colophon", 1, "", 1, ScanHeroData(1, 101, {101}));
  UIViewManager::Instance()->PushView(View::hero, "");
  wait(1);
  go("Content/maren");
  const SlowLine line(2);
  tapEach({"ScanInfoButton", "ScanInfoApplyButton", "YesButton", "SlotsPanel/Slots/Mods/ModSlot0"}, 1.3f);
  wait();
  EXPECT_EQ(textAt("Worn/WornStatus"), ModScript::GET(101)->GetBuffStrings());
  EXPECT_FALSE(isShown("Tile 1"));
}

TEST_F(SlowLineTest, WhoHasComeBackBeforeTheReplyIsNotSentAway) {
  enterLobby(prepared::allHeroes() + prepared::lineup({1, 2, 3, 4, 5}) +
             prepared::owning(Goods().AddItem(101).AddSkin(4)));
  go("Menu/Heroes", 2.5f);
  go("Content/maren");
  go("ItemSlot");
  go("Tile 0");
  const SlowLine line(6);
  tapEach({"EquipButton", "YesButton", "BackButton", "ItemSlot"}, 1);
  wait(1);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::item);
  EXPECT_EQ(textAt("WornPanel"), ItemScript::GET(101)->GetNameWithColor());

  tap("BackButton", 1.5f);
  tapEach({"MenusPanel/Skin", "Content/Skin4", "SkinPanel/Apply", "SkinPanel/Cancel", "MenusPanel/Skin"}, 1);
  wait(1);
  EXPECT_TRUE(isShown("SkinPanel/Apply"));
  EXPECT_EQ(textAt("SkinPanel/Choice"), HeroData::GET(1)->GetName());
  EXPECT_EQ(findFirst<Hero3DViewer>()->HeroPlace->child(0)->name, HeroData::GET(1)->GetModelForUI() + "(Clone)");

  HeroEquipSkin::Request(1, 0, {});
  UIViewManager::Instance()->GoView(View::world, "");
  wait(1);
  const GameObject team = findFirst<HeroLineupController>()->LineupButton;
  EXPECT_EQ(team->child(4)->get<Image>()->sprite(), HeroFace::GET_FACE_SPRITE("maren"));
  expectNoDifferences();
}

TEST_F(SlowLineTest, TheNextModIsChosenBeforeTheReply) {
  enterLobby(prepared::heroesAt(20, 20) + prepared::owning(Goods().AddMod(202, 2).AddMod(102)));
  UIViewManager::Instance()->PushView(View::mod, ModView::BuildInitData(1, 0));
  wait(1);
  go("DivisionButton1");
  const SlowLine line(3);
  tapEach({"Tile 0", "EquipButton", "YesButton", "Tile 1"});
  const std::string next = textAt("Choice/Chosen");
  wait();
  EXPECT_NE(HeroData::GET(1)->ModID[0], 0);
  EXPECT_EQ(textAt("Choice/Chosen"), next);
}

TEST_F(SlowLineTest, TwoSlotsAreFilledBeforeTheReplyAndNoneTwice) {
  enterLobby(prepared::heroesAt(20, 20) + prepared::owning(Goods().AddMod(202, 3).AddMod(102)));
  UIViewManager::Instance()->PushView(View::mod, ModView::BuildInitData(1, 0));
  wait(1);
  go("DivisionButton1");
  const SlowLine line(5);
  for (const char* button :
       {"Tile 0", "Tile 0", "YesButton", "EquipButton", "YesButton", "Slots/Slot1", "Tile 1", "Tile 1", "YesButton"}) {
    tap(button, 0.4f);
    EXPECT_EQ(lastProblem, "") << button;
  }
  wait(6);
  EXPECT_EQ(std::pair(HeroData::GET(1)->ModID[0], HeroData::GET(1)->ModID[1]), std::pair(202, 102));
  EXPECT_EQ(PlayerState::count(stored().mod_info, 202), 2);
  expectNoDifferences();
}

TEST_F(SlowLineTest, APlannedUpgradeStaysInSightWhenTheChosenSkillIsConfirmed) {
  enterLobby(prepared::rich() + prepared::heroesAt(20, 20));
  go("Menu/Heroes", 2.5f);
  go("Content/maren");
  go("SkillContainer3");
  const SlowLine line(4);
  tapEach({"ChangeSkillButton", "MenusPanel/Upgrade", "RankUp"});
  EXPECT_EQ(HeroData::GET(1)->AdditionalSkillIndex, 0);
  wait();
  EXPECT_EQ(HeroData::GET(1)->AdditionalSkillIndex, 1);
  EXPECT_EQ(findFirst<Hero3DViewer>()->RankText->text(), "21");
}

TEST_F(SlowLineTest, AnOpenLineupHearsThatAChainAttackHasBecomePossible) {
  enterLobby(prepared::rich() + prepared::heroesAt(29, 9) + prepared::lineup({1, 2, 3, 4, 5}));
  UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(LineupManager::WORLD));
  wait(1);
  const Ref<Text> notice = findFirst<ChainAttackController>(SceneObject::Search::All)->notice;
  EXPECT_EQ(notice->text(), Lang::MSG("NO_CHAIN_ATTACK_ATTACKER"));
  HeroData::GET(1)->RequestUpgrade(30, 9, [](bool) {});  // before the player came here
  wait();
  EXPECT_NE(notice->text(), Lang::MSG("NO_CHAIN_ATTACK_ATTACKER"));
}

TEST_F(SlowLineTest, WhoLooksAtTheMissionsRightAfterTheLoginSeesThemCome) {
  logIn("Rowan", Preparation(keepUp));
  const SlowLine line(3);
  ASSERT_TRUE(loadScene("UIFlow"));
  app->runFor(1);
  tap("Menu/Missions", 1);
  EXPECT_EQ(lastProblem, "");
  EXPECT_FALSE(isShown("Mission1"));
  wait(1);
  EXPECT_TRUE(isShown("Mission1"));
  EXPECT_EQ(boxText(), "");
}

TEST_F(SlowLineTest, TheVisitorsBookOpensWithTodaysStampRightAfterTheLogin) {
  logIn("Rowan");
  const SlowLine line(3);
  ASSERT_TRUE(loadScene("UIFlow"));
  app->runFor(1);
  tap("Stamp", 1);
  EXPECT_EQ(lastProblem, "");
  wait(1);
  EXPECT_TRUE(isShown("Normal/Days/1Day/TodayAttendance"));
}

TEST_F(SlowLineTest, WhatComesLateIsShownWhereThePlayerIsByThen) {
  enterLobby(Preparation(thankForFirstWeek) + prepared::rich() + prepared::heroesAt(9, 10) +
             prepared::owning(Goods().AddBall(5).AddBallSuper(1)) + [](PlayerState& account) {
               account.open_ball_super = drop_chances::ballOfTheHero - 1;
               account.app_review.clear();
             });
  const SlowLine line(3);
  MessageRecvAll::Request({});
  tap("Menu/Mods", 1.5f);
  EXPECT_FALSE(isShown("Tile 0"));
  wait(3);
  EXPECT_TRUE(isShown("Tile 0"));
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 0);

  const auto heroes = [] { return findAll<HeroFace>().size(); };
  BallOpen::Request(1, {});
  AppReview::Request({});
  UIViewManager::Instance()->GoView(View::hero, "");
  app->runFor(1.5f);
  const std::size_t before = heroes();
  wait(3);
  EXPECT_EQ(heroes(), before + 1);
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 1) << "the thanks wait in the mailbox";

  BallOpen::Request(0, {});
  UIViewManager::Instance()->GoView(View::relayStation, "");
  app->runFor(1.5f);
  const std::string balls = textAt("NormalBallButton/Words/Held");
  wait(3);
  EXPECT_NE(textAt("NormalBallButton/Words/Held"), balls);

  HeroData::GET(1)->RequestUpgrade(10, 10, [](bool) {});
  UIViewManager::Instance()->GoMain();
  app->runFor(1.5f);
  const std::string goal = textAt("GoalStatus0/Desc");
  wait(3);
  EXPECT_NE(textAt("GoalStatus0/Desc"), goal) << "a hero has grown meanwhile";
  expectNoDifferences();
}

TEST_F(SlowLineTest, AResultThatComesAfterThePlayerOpensTheNextStageOnTheMap) {
  enterLobby(prepared::stagesCompleted(1) + [](PlayerState& account) { account.stage(2).stage_now = 3; });
  StageStart::Request(2, {});
  wait();
  UIDataManager::Instance()->battleLog = Log::ofFiveHeroes().beat(101, 3).end(0).text;
  const SlowLine line(4);
  StageEnd::Request({});
  UIViewManager::Instance()->GoView(View::world, "");
  app->runFor(1.5f);
  const WorldView& world = *findFirst<WorldView>();
  EXPECT_EQ(press(world.WorldStages.at(2)->object()), "");
  EXPECT_TRUE(world.worldStageInfo->LockDesc->active());
  wait(4);
  EXPECT_FALSE(world.WorldStages.at(2)->LockImage->active());
  EXPECT_FALSE(world.worldStageInfo->LockDesc->active());
  EXPECT_TRUE(world.heroLineupController->startButton->interactable());
}

TEST_F(SlowLineTest, TheNextBattleBeginsWhenTheLastOneIsReported) {
  enterLobby();
  StageStart::Request(1, {});
  wait();
  UIDataManager::Instance()->battleLog = Log::ofFiveHeroes().beat(101, 3).end(0).text;
  std::optional<SlowLine> line(20);
  StageEnd::Request({});
  app->runFor(0.5f);
  line.reset();
  StageStart::Request(1, {});
  app->runFor(5);
  EXPECT_TRUE(isBattleAskedFor());
  EXPECT_FALSE(isInBattle());
  wait();
  EXPECT_FALSE(isBattleAskedFor());
  EXPECT_TRUE(isInBattle());
}

TEST_F(SlowLineTest, ExperienceStaysWhenTheRepliesToTwoRewardsChangeTheirOrder) {
  enterLobby(Preparation(keepUp) + [](PlayerState& account) {
    account.record_info.DailyWorldWin = account.record_info.DailyWorld = 30;
  } + prepared::rich());
  std::optional<SlowLine> line(3);
  MissionReward::Request(0, {});
  app->runFor(0.5f);
  line.reset();
  MissionReward::Request(1, {});
  wait(4);
  EXPECT_EQ(stored().exp_info.ExpMission, 2);
  EXPECT_EQ(UserData::Instance()->Exp, stored().exp);
}

TEST_F(SlowLineTest, ABallWhoseReplyOvertakesTheMailLeavesTheSameAccount) {
  enterLobby([](Account& account, const GameTables& tables) {
    sendGift(account, tables, RecordTypes::Place::EventPush, Goods().AddBall(7).AddBallSuper(3));
  });
  std::optional<SlowLine> line(3);
  MessageRecvAll::Request({});
  app->runFor(0.5f);
  line.reset();
  BallOpen::Request(0, {});
  app->runFor(1);
  EXPECT_TRUE(HttpAgent::awaited<MessageRecvAll>());
  wait(3);
  expectNoDifferences();
}

TEST_F(SlowLineTest, ABallWhoseReplyIsOvertakenByTheMailLeavesTheSameAccount) {
  enterLobby([](Account& account, const GameTables& tables) {
    sendGift(account, tables, RecordTypes::Place::EventPush, Goods().AddBall(7).AddBallSuper(3));
  });
  std::optional<SlowLine> line(3);
  BallOpen::Request(0, {});
  app->runFor(0.5f);
  line.reset();
  MessageRecvAll::Request({});
  app->runFor(1);
  EXPECT_TRUE(HttpAgent::awaited<BallOpen>());
  wait(3);
  expectNoDifferences();
}

TEST_F(SlowLineTest, WhoJoinsTheLineupLastFightsAlong) {
  enterLobby(prepared::allHeroes() + prepared::lineup({1, 2, 3, 4, 5}));
  GameMaster& master = *GameMaster::Instance();
  master.SetSelectedStage(1);
  const SlowLine line(3);
  for (const int slot : {0, 1, 2})
    LineupManager::Instance()->SetLineup(LineupManager::WORLD, slot, slot + 1, slot + 9, {});
  master.BattleStart(LineupManager::WORLD);
  ASSERT_TRUE(app->runUntil([&] { return master.LoadedScene == GameMaster::STAGE && master.isLoadingComplete; }));
  LineupManager::Ids fighters;
  for (const GameObject& hero : FactoryManager::Instance()->HeroManager->heros)
    fighters.push_back(hero->get<StageUnitStatus>()->GetHeroData()->ID());
  EXPECT_EQ(fighters, (LineupManager::Ids{9, 10, 11, 4, 5}));
  expectNoDifferences();
}

TEST_F(SlowLineTest, AReplyOpensNothingOverAnotherScreen) {
  enterLobby();
  setWallClock([tomorrow = Date::utcNow() + std::chrono::days(1)] { return tomorrow; });
  const SlowLine line(2);
  tap("WarIsland/Button");
  tap("Shop", 1);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::relayStation);
  wait(2);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::relayStation);

  UIViewManager::Instance()->GoView(View::message, "notice");
  app->runFor(3);
  findFirst<Notice>()->OnClickNotice();
  UIViewManager::Instance()->GoMain();
  app->runFor(3);
  EXPECT_FALSE(findFirst<PopupMessageGM>()) << "the letter stays in the mailbox";
  setWallClock({});
}

TEST_F(SlowLineTest, AChosenChainAttackIsToldOnlyBesideItsLineup) {
  enterLobby(prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::lineup({1, 4, 9, 2, 5}));
  const auto showLineup = [this](LineupManager::KIND kind) {
    UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(kind));
    app->runFor(1);
  };
  showLineup(LineupManager::WORLD);
  go("ChainAttack");
  const ChainAttackController& chooser = *findFirst<ChainAttackController>();
  const auto rows =
      chooser.object().getAllInChildren<ChainAttackController::ChainAttackSet>(SceneObject::Search::ActiveOnly);
  const std::string before = chooser.notice->text();
  const SlowLine line(4);
  EXPECT_EQ(press(rows.at(1)->object().find("Apply")), "");
  tap("BackButton", 1);
  showLineup(LineupManager::LEAGUE);
  wait(4);
  EXPECT_EQ(LineupManager::Instance()->GetChainAttack(LineupManager::WORLD), "1,5,9");
  EXPECT_EQ(chooser.notice->text(), before);
}

// The conquest's map and its stages, and how battles begin there.
#include "app/game_master.h"
#include "conquest_test.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/summon_script.h"
#include "engine/ui/canvas.h"
#include "heroes/lineup/lineup_view.h"
#include "lobby/alarms/popup_alarm.h"
#include "modes/war_island/conquest/conquest_main_view.h"
#include "modes/war_island/conquest/conquest_messages.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/conquest/conquest_texts.h"
#include "rules/conquest.h"
#include "rules/raid_bosses.h"

using namespace engine;
using testing::HasSubstr;

TEST_F(ConquestTest, StagesShowBossAndLostParts) {
  play();
  const std::map<int, int> stageBosses{{9, 9071}, {15, 9121}, {16, 300}, {17, raidBoss::overdue}};
  for (int id = 1; id <= ConquestScript::CONQUEST_STAGE_MAX(); ++id) {
    go("StagePanel/Stage" + std::to_string(id), 0.4f);
    look();
    const ConquestGameManager::Stage stage = conquest.GetSelectStageData();
    EXPECT_EQ(stage.named_id, stageBosses.contains(id) ? stageBosses.at(id) : raidBoss::rubout);
    EXPECT_THAT(splitPlaces(stage.named_hp), testing::AllOf(testing::SizeIs(9), testing::Contains(testing::Gt(0))));
    const ConquestScript& row = *ConquestScript::GET(id);
    if (row.stage_kind == ConquestScript::NAMED)
      EXPECT_EQ(conquest::iconOf(row), SummonScript::GET(stage.named_id)->GetButtonImage());
    back(0.1f);
  }

  std::vector<ConquestGameManager::Stage> stages = conquest.StageData;
  stages.at(5).named_hp = "1000,0,300,300,0,0,0,0,0";
  conquest.Update({.time = 900, .fury = 53, .stages = stages});
  EXPECT_EQ(textAt("SkeletonKingFuryText"), "53%");
  for (const auto& [atServer, shown] : {std::pair(901.f, "15:00"), {1000.f, "16:40"}}) {
    conquest.Update({.time = atServer, .stages = stages});
    EXPECT_EQ(textAt("LimitTimeText"), shown) << "the clock only goes back if it was far wrong";
  }
  go("StagePanel/Stage6");
  EXPECT_THAT(textAt("BossWounds"), testing::EndsWith(": Shaving Hat"));
  back();
}

TEST_F(ConquestTest, StageShowsAllyAndTip) {
  play();
  go("StagePanel/Stage3");
  EXPECT_EQ(textAt("StageTip"), StageDataScript::GET(3)->Tip);
  look("ally");
  const Ref<CanvasGroup> enemies = findShown("StageDetail/StartPanel/EnemyLineupButton")->get<CanvasGroup>();
  EXPECT_FALSE(app->runUntil([&] { return enemies->alpha < 1; }, 2)) << "they blink as the time passes";
  back();
  go("StagePanel/Stage1");
  EXPECT_FALSE(isShown("StageTip"));
}

TEST_F(ConquestTest, MapKeepsOneSignalPerStage) {
  play();
  for (const char* signal : {"BattleSignalPanel/HelpSignal", "BattleSignal"}) {
    for (int press = 0; press < 2; ++press) go(signal);  // the second press changes nothing
    go("Stage3");
  }
  go("Stage2");
  EXPECT_TRUE(isShown("StageDetail"));
  back();
  EXPECT_TRUE(isShown("Stage3/HelpSignal"));
  EXPECT_FALSE(isShown("Stage3/AttackSignal"));
  EXPECT_FALSE(isShown("StageDetail"));

  bea->say("ConquestSignal", {{"stage", 2}, {"kind", 1}});
  ASSERT_TRUE(comes([] { return isShown("Stage2/AttackSignal"); }));
  EXPECT_EQ(textAt("Stage2/AttackSignal"), "1") << "her card";
  EXPECT_EQ(conquest.GetStageData(3)->signal_number, 2);
  EXPECT_FALSE(isShown("Stage3/Lock"));
  EXPECT_TRUE(isShown("Stage5/Lock"));
}

TEST_F(ConquestTest, SignalStaysUntilServerConfirmsIt) {
  play();
  const ConquestGameData unmarked{.time = 900, .stages = conquest.StageData, .members = conquest.Members};
  conquest.SendSignal(3, ConquestGameManager::Battle);
  conquest.Update(unmarked);  // sent before the server received the signal
  EXPECT_TRUE(isShown("Stage3/AttackSignal"));
  ASSERT_TRUE(comes([this] { return conquest.GetStageData(3)->signal_number > 0; }));
  conquest.Update(unmarked);
  EXPECT_FALSE(isShown("Stage3/AttackSignal"));

  party.CloseSocket();
  conquest.SendSignal(2, ConquestGameManager::Help);
  EXPECT_TRUE(comes([this] { return conquest.GetStageData(2)->signal_number > 0; })) << "it is sent again";
}

TEST_F(ConquestTest, ActionPointsCanBeBought) {
  play();
  findFirst<ConquestMainView>()->OnClickActionPointPlus();
  wait();
  EXPECT_EQ(textAt("Prices/Gold"), "20,000");
  go("YesButton");
  ASSERT_TRUE(comes([] { return textAt("ActionPointText") == "5/5"; }));
  EXPECT_EQ(user.Gold, gold - fee - 20000);
  EXPECT_EQ(stored().gold, user.Gold);
  findFirst<ConquestMainView>()->OnClickActionPointPlus();
  EXPECT_EQ(takeBoxText(), Lang::MSG("ACTION_POINT_FULL"));
}

TEST_F(ConquestTest, LateActionPointIsNotAwaited) {
  play();
  ConquestGameData late{.time = 58, .stages = conquest.StageData, .members = conquest.Members};
  for (ConquestGameData::Member& one : late.members) std::tie(one.action_point, one.next_point) = std::pair(0, 90);
  conquest.Update(late);
  EXPECT_EQ(textAt("SignalHint"), Lang::MSG("CONQUEST_NO_POINT_LATE"));
  EXPECT_EQ(textAt("NextPointText"), "");
  findFirst<ConquestMainView>()->OnClickActionPointPlus();
  EXPECT_EQ(takeBoxText(), Lang::MSG("ACTION_POINT_BUY_QUESTION"));
}

TEST_F(ConquestTest, LineupStartsBattleOnlyFromMap) {
  const auto canStart = [] { return findFirst<LineupView>()->BattleStartButton->isUsable(); };
  play();
  go("StagePanel/Stage1");
  go("StageDetail/StartPanel/LineupButton");
  EXPECT_TRUE(canStart());
  conquest.OnConquestStop();
  findFirst<LineupView>()->OnClickBattleStart();
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_TIME_UP"));
  for (int i = 0; i < 2; ++i) back();  // returns to the stage, and then to the map
  leave();
  go("LineupButton");
  EXPECT_FALSE(canStart());
}

TEST_F(ConquestTest, MapStartsNoBattleAfterTimeLimit) {
  play();
  EXPECT_EQ(textAt("SignalHint"), Lang::MSG("CONQUEST_CHOOSE_STAGE"));
  conquest.OnConquestStop();
  EXPECT_EQ(textAt("SignalHint"), Lang::MSG("CONQUEST_TIME_UP"));
  go("StagePanel/Stage1");
  EXPECT_EQ(takeBoxText(), Lang::MSG("CONQUEST_TIME_UP"));
  EXPECT_FALSE(isShown("StageDetail"));
}

TEST_F(ConquestTest, MapIsUsableAfterRefusedBattle) {
  play();
  conquest.SelectStageId = 17;  // the stage is still locked
  conquest.AskForBattle();
  ASSERT_TRUE(comes([] { return bool(findFirst<PopupMessage>()); }));
  EXPECT_EQ(takeBoxText(), Lang::MSG("ERROR_18"));
  go("StagePanel/Stage1");
  EXPECT_TRUE(isShown("StageDetail"));
}

TEST_F(ConquestTest, SlowReplyStartsBattle) {
  play();
  conquest.SelectStageId = 1;
  game->database.transact([this] {  // the server waits meanwhile
    conquest.AskForBattle();
    app->runFor(30);
  });
  EXPECT_TRUE(comes([] { return !GameMaster::Instance()->isLoadingComplete; }));
  EXPECT_FALSE(findFirst<PopupMessage>());
}

TEST_F(ConquestTest, RepeatedBattleRequestCostsOnePoint) {
  play();
  conquest.SelectStageId = 1;
  for (int press = 0; press < 2; ++press) conquest.AskForBattle();
  const GameMaster& master = *GameMaster::Instance();
  ASSERT_TRUE(arrives([&] { return !master.isLoadingComplete; }));
  ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
  beaSays("ConquestMacroChat", {{"msg", "1"}});  // so that both requests are answered
  EXPECT_EQ(conquest.ActionPoint(), conquest::firstActionPoints - 1);
  EXPECT_TRUE(conquest.hasBattle());
}

TEST_F(ConquestTest, LateBattleReplyReturnsActionPoint) {
  play();
  GameMaster& master = *GameMaster::Instance();
  const auto load = [&] {
    ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
    ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
    wait(3);
  };
  master.SetSelectedStage(1);
  master.SceneToWorld(true);
  load();
  Net::WebSocket::ConquestBattle::REQ(1);  // requested on the map, but the reply comes only now
  ASSERT_TRUE(comes([this] { return bea->heard.find("action_point\\\":2") != std::string::npos; })) << "it has begun";
  EXPECT_TRUE(comes([this] { return conquest.ActionPoint() == conquest::firstActionPoints; }));
  EXPECT_EQ(master.LoadedScene, GameMaster::STAGE);
  EXPECT_FALSE(conquest.hasBattle());
}

TEST_F(ConquestTest, BanishedWhileLoadingLeavesBattle) {
  const GameMaster& master = *GameMaster::Instance();
  play();
  go("StagePanel/Stage1");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
  bea->say("ConquestExile", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([this] { return party.NowState == party.None; }));
  ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
  wait();
  ASSERT_TRUE(findFirst<PopupMessage>());
  EXPECT_THAT(findFirst<PopupMessage>()->Desc->text(), HasSubstr(Lang::MSG("CONQUEST_BANISH_OK")));
  go("OkButton", 0);
  ASSERT_TRUE(app->runUntil([&] { return master.LoadedScene == GameMaster::UIFLOW && master.isLoadingComplete; }, 60));
  wait(2);
  EXPECT_EQ(nowView(), View::WarIsland);
}

TEST_F(ConquestTest, BanishedInBattleReturnsToIsland) {
  GameMaster& master = *GameMaster::Instance();
  const auto load = [&] {
    ASSERT_TRUE(comes([&] { return !master.isLoadingComplete; }));
    ASSERT_TRUE(app->runUntil([&] { return master.isLoadingComplete; }, 60));
    wait(3);
  };
  play();
  go("StagePanel/Stage1");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  load();
  beaSays("ConquestExile", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([this] { return !party.isInRoom(); }));
  EXPECT_EQ(findFirst<PopupMessage>()->Desc->text(), Lang::MSG("CONQUEST_BANISH_OK"));
  go("OkButton", 0);
  load();
  EXPECT_EQ(nowView(), View::WarIsland);

  master.SceneToConquest();
  load();
  beaSays("ConquestExit");
  beaSays("ConquestCreate", {{"rank", 0}, {"secret", true}});
  beaSays("ConquestInvite", {{"nickname", "Rowan"}});
  ASSERT_TRUE(comes([] { return isShown("PopupAlarm(Clone)"); }));
  wait();
  EXPECT_EQ(findFirst<PopupAlarm>()->DescText->text(), "Join the conquest? It costs 2,000 gold.");
  go("PopupAlarm(Clone)/Okbutton");
  go("YesButton", 0);
  load();
  EXPECT_EQ(nowView(), View::conquest_main);
  EXPECT_TRUE(isShown("Member2/IconReady"));
}

TEST_F(ConquestTest, ChatButtonOpensWorldChat) {
  play();
  beginBattle();
  wait(3);
  go("Left/Chat");
  EXPECT_TRUE(isShown("ChattingPopupPanel"));
}

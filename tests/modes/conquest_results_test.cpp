// What the conquest's battles count, and what their result page says.
#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "conquest_test.h"
#include "core/base/compress_util.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/mod_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/number.h"
#include "engine/ui/button.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "rewards/result/result_ui_manager.h"
#include "rules/battles.h"
#include "rules/conquest.h"
#include "rules/raid_bosses.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::HasSubstr;

TEST_F(ConquestTest, LeavingAfterTimeLimitKeepsReward) {
  play();
  for (const int stage : {1, 2, 3}) {
    beaSays("ConquestBattle", {{"stage", stage}});
    beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
  }
  passAtServer(1100s);
  go("StagePanel/Stage5");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  ASSERT_TRUE(comes([] { return !GameMaster::Instance()->isLoadingComplete; }));
  passAtServer(100s);
  constexpr int goldOfAPoint = 500, pointsOfAStage = 4;
  const int points = conquest.Members.at(0).stars + 3 * pointsOfAStage;
  beaSays("ConquestExit");
  EXPECT_EQ(stored("Bea").gold, gold - fee + points * goldOfAPoint);
}

// Rowan fights one battle; Bea only sends the reports of hers.
TEST_F(ConquestTest, InterruptedBattleStillCountsForVictory) {
  play();
  prepareAccount("Bea", [](Account& account) { account.record_info.TotalConquestRank = 2; });
  beginBattle();
  Nets::CONQUEST().Close();
  const auto& news = bea->heard;
  ASSERT_TRUE(comes([&] { return news.find("true,false]") != std::string::npos; })) << "she sees him away";
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  ASSERT_TRUE(comes([this] { return conquest.GetStageData(1)->progress == 5; })) << "the report came after all";
  EXPECT_EQ(party.NowState, party.Game);

  letBeaConquer();
  EXPECT_EQ(conquest.Records.size(), 9u) << "though all ended in the same second";
  EXPECT_TRUE(conquest.result->won);
  EXPECT_GT(conquest.result->gold, 0);
  EXPECT_TRUE(ModScript::GET(conquest.result->mod));
  const RecordTypes::GetInfo& received = RecordManager::Instance()->GetAllList().back();
  EXPECT_EQ(received.place, RecordTypes::Place::Conquest);
  EXPECT_EQ(received.itemInfo.size(), 2u);
  EXPECT_EQ(user.Gold, gold - fee + conquest.result->gold);
  EXPECT_EQ(stored().gold, user.Gold);
  const UserRecord& record = *UserRecord::Instance();
  EXPECT_EQ((std::array{record.TotalConquest, record.TotalConquestWin, record.TotalConquestRank}),
            (std::array{1, 1, 1}));
  const RecordInfo& ofBea = stored("Bea").record_info;
  EXPECT_EQ(ofBea.TotalConquestRank, 2) << "a lower grade opens no further one";
  EXPECT_EQ((std::pair{ofBea.TotalConquest, ofBea.TotalConquestWin}), (std::pair{8, 8})) << "battles, not games";
  const auto ofMaren = std::ranges::find(storedAccount("Bea").tallies, 1, &Account::Tally::hero);
  ASSERT_NE(ofMaren, storedAccount("Bea").tallies.end());
  EXPECT_EQ((std::array<int, 3>{ofMaren->kind, ofMaren->plays, ofMaren->wins}), (std::array<int, 3>{5, 8, 8}));
}

TEST_F(ConquestTest, BossHitPointsMatchPageAndBattle) {
  back();
  const int whole = int(StageUnitScript::GET(raidBoss::overdue)->GetSuperMonsterHP(1));
  const std::string wounds = joinIds({whole / 5 * 2, 30'000, 30'000, 30'000});
  prepareAccount("Rowan", [&](Account& account) {
    std::tie(account.record_info.SummonID, account.record_info.SummonRank) = std::pair(raidBoss::overdue, 1);
    account.record_info.SummonHP = wounds;
  });
  UserRecord::Instance()->UpdateSummon(raidBoss::overdue, 0, 1, wounds);
  go("ToSummon");
  EXPECT_THAT(textAt("SummonText"), HasSubstr(">40%"));
  go("BattleButton");
  strikeInBattle(raidBoss::overdue, 40);
  const int leftOfRaid = shareInBattle(raidBoss::overdue);
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 60));
  GameMaster::Instance()->ToWarIslandSelection();
  ASSERT_TRUE(app->runUntil([] { return isShown("ToSummon") && GameMaster::Instance()->isLoadingComplete; }, 60));
  wait(2);
  go("ToSummon");
  EXPECT_THAT(textAt("SummonText"), HasSubstr(">" + std::to_string(leftOfRaid) + "%"));
  back();
  go("ToConquest");

  play();
  for (const int id : {3, 6, 9, 12, 14, 15, 16, 17}) {
    SCOPED_TRACE(id);
    if (id == 9 || id == 16) beaSays("ConquestActionPoint");
    const ConquestGameManager::Stage stage = *conquest.GetStageData(id);
    if (ConquestScript::GET(id)->isBossStage()) {
      letBeaFight(id, Log::ofFiveHeroes(), std::to_string(splitPlaces(stage.named_hp).front() / 5 * 3));
      ASSERT_TRUE(arrives([&] { return conquest.GetStageData(id)->bossShare() == 40; }));
      wait();
      go("StagePanel/Stage" + std::to_string(id));
      EXPECT_EQ(textAt("BossHp"), "40%");
      go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
      strikeInBattle(stage.named_id, 40);
      const int left = shareInBattle(stage.named_id);
      EXPECT_LT(left, 20);
      battle::hub()->battleManager->ClickQuestionExitButton();
      go("YesButton", 0);
      ASSERT_TRUE(comes([] { return isShown("StagePanel") && GameMaster::Instance()->isLoadingComplete; }));
      ASSERT_TRUE(comes([&] { return conquest.GetStageData(id)->bossShare() < 40; }));
      wait(2);
      go("StagePanel/Stage" + std::to_string(id));
      EXPECT_NEAR(parseInt(textAt("BossHp").substr(0, 2)).value_or(0), left, 1);
      back();
    }
    passAtServer(80s);
    letBeaFight(id, Log::ofFiveHeroes().end(id == 6 || id == 17 ? 1 : 0));
  }
  EXPECT_TRUE(comes([this] { return conquest.result.has_value(); }));
}

TEST_F(ConquestTest, PartlyWonStageShowsProgressAndFighters) {
  play();
  beginBattle();
  const StageResourceManager& hub = *battle::hub();
  ASSERT_TRUE(app->runUntil([&] { return hub.gameTimeManager->IsBattleStart(); }, 60));
  Units heroes;
  hub.unitController->GetBlueTeam(false, heroes);
  for (const std::size_t fallen : {0u, 1u})
    StageAnimationHandler::sendCommandDoDamageEvent(heroes.at(fallen), {.attacker = heroes[2], .damage = 1'000'000});
  beaSays("ConquestBattle", {{"stage", 2}});
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  ASSERT_TRUE(comes([] { return textAt("PartyGain/Words/Title") == Lang::MSG("CONQUEST_GAIN_UNFINISHED"); }));
  wait();
  look("won-in-part");
  const auto says = [](const char* key) { return textAt("PartyGain/Words/Desc").starts_with(Lang::MSG(key)); };
  EXPECT_TRUE(says("CONQUEST_GAIN_PART"));
  beaSays("ConquestBattleEnd", {{"battle_log", ""}});
  beaSays("ConquestBattle", {{"stage", 1}});
  EXPECT_TRUE(comes([&] { return says("CONQUEST_GAIN_SHARED"); }));
  beaSays("ConquestBattleEnd", {{"battle_log", ""}});
  EXPECT_TRUE(comes([&] { return says("CONQUEST_GAIN_PART"); })) << "nobody else fights there any more";
  const std::string appeal = Lang::MSG("CONQUEST_GAIN_REST");
  EXPECT_THAT(textAt("PartyGain/Words/Desc"), HasSubstr(appeal));
  conquest.OnConquestStop();
  EXPECT_THAT(textAt("PartyGain/Words/Desc"), testing::Not(HasSubstr(appeal))) << "the time is up";
  beaSays("ConquestBattle", {{"stage", 2}});
  go("exitButton", 0);
  ASSERT_TRUE(comes([] { return isShown("StagePanel") && GameMaster::Instance()->isLoadingComplete; }));
  EXPECT_EQ(textAt("Stage1/HowFar"), "3/5");
  EXPECT_EQ(textAt("Stage2/Players/Player1/Number"), "1");
  look("map-of-a-begun-stage");
}

TEST_F(ConquestTest, FriendsFightBossInBattlesOfTheirOwn) {
  play();
  letBeaConquer({3});
  wait();
  go("StagePanel/Stage6");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  strikeInBattle(raidBoss::rubout, 100);
  const int left = shareInBattle(raidBoss::rubout);
  EXPECT_NEAR(left, 75, 1);
  const StageUnitStatus& boss = *battle::units()->findUnit(raidBoss::rubout)->get<StageUnitStatus>();
  passAtServer(60s);
  letBeaFight(6, Log::ofFiveHeroes(), std::to_string(splitPlaces(conquest.GetStageData(6)->named_hp).front() / 2));
  ASSERT_TRUE(arrives([this] { return conquest.GetStageData(6)->bossShare() == 50; }));
  wait(2);
  EXPECT_GE(bossShareLeft(boss.curHp, boss.GetBaseHP()), left - 10);
  letBeaConquer({6});
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  EXPECT_FALSE(boss.isDie());
  EXPECT_TRUE(conquest.gain->won && conquest.gain->hasConquered);
  EXPECT_GT(conquest.gain->stars, 0);
}

// UIDataManager still holds the log of an earlier battle, which must not be reported again.
TEST_F(ConquestTest, LeavingBattleCountsAsDefeat) {
  play();
  UIDataManager::Instance()->battleLog = Log::ofFiveHeroes().end(0).text;
  beginBattle();
  wait(3);
  back();
  EXPECT_EQ(takeBoxText(), "") << "here the key doesn't lead out of the battle";
  TutorialManager::Instance()->isPause = true;
  back();
  EXPECT_FALSE(findObject("GameEnd(Clone)")) << "nor out of the game";
  TutorialManager::Instance()->isPause = false;
  battle::hub()->battleManager->ClickQuestionExitButton();
  go("YesButton", 0);
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  EXPECT_EQ(std::pair(conquest.gain->won, conquest.GetStageData(1)->progress), std::pair(false, 0));
  EXPECT_EQ(conquest.Records.size(), 1u);
}

TEST_F(ConquestTest, LostStageCanBeRetriedUntilConquered) {
  const auto lose = [this] {
    battle::hub()->gameTimeManager->SetTimeLimit(0);
    ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
    ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
    wait();  // until the page is fully shown
  };
  play();
  beginBattle();
  lose();
  wait(1);  // until the button has faded in
  look("may-try-again");
  const int points = conquest.ActionPoint();
  go("startButton", 0);
  ASSERT_TRUE(comes([] { return !GameMaster::Instance()->isLoadingComplete; }));
  ASSERT_TRUE(app->runUntil([] { return GameMaster::Instance()->isLoadingComplete; }, 60));
  EXPECT_EQ(conquest.SelectStageId, 1);
  EXPECT_TRUE(comes([&] { return conquest.ActionPoint() == points - 1; }));
  lose();
  const auto mayTryAgain = [] { return findShown("startButton")->get<Button>()->isUsable(); };
  const std::string words = textAt("startButton");
  EXPECT_TRUE(mayTryAgain());
  letBeaConquer({1});
  ASSERT_TRUE(comes([&] { return !mayTryAgain(); }));
  EXPECT_EQ(textAt("startButton"), words) << "no button turns into another";
  look("may-not-try-again");
  go("exitButton", 0);
  EXPECT_TRUE(comes([] { return isShown("StagePanel"); }));
}

TEST_F(ConquestTest, DefeatStaysWhenFriendConquersLater) {
  play();
  beginBattle();
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  const int points = conquest.ActionPoint();
  beaSays("ConquestBattle", {{"stage", 1}});
  passAtServer(45s);
  beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
  ASSERT_TRUE(comes([this] { return conquest.GetStageData(1)->progress == 5; }));
  battle::hub()->ResultUIManager->GoAdvicePanel();
  wait(1);
  battle::hub()->ResultUIManager->GoUnitPanel();
  wait(1);
  EXPECT_EQ(conquest.ActionPoint(), points);
  EXPECT_EQ(textAt("PartyGain/Words/Desc"), Lang::MSG("CONQUEST_GAIN_SINCE"));
  EXPECT_TRUE(battle::hub()->ResultUIManager->toGuideButton->active()) << "it is still a defeat";
}

TEST_F(ConquestTest, ConqueredStageReturnsActionPoint) {
  play();
  beginBattle();
  beaSays("ConquestBattle", {{"stage", 1}});
  passAtServer(60s);
  beaSays("ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); }));
  EXPECT_TRUE(conquest.gain->isVoid);
  EXPECT_EQ(conquest.ActionPoint(), conquest::firstActionPoints);
  const std::string whole = "stars\\\":10,\\\"hasDoneMission";
  EXPECT_TRUE(arrives([&] { return bea->heard.find(whole) != std::string::npos; })) << "nothing is kept for him";
}

TEST_F(ConquestTest, BattleAfterKingsFallIsTooLate) {
  play();
  beginBattle();
  letBeaConquer();
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  EXPECT_TRUE(comes([] { return textAt("PartyGain/Words/Desc") == Lang::MSG("CONQUEST_GAIN_REFUSED"); }));
  wait(3);
  EXPECT_TRUE(isShown("unitPanel")) << "no advice for whose party has won";
  look("too-late");
}

TEST_F(ConquestTest, BattleDuringKingsFallIsNoDefeat) {
  play();
  letBeaConquer({3, 6, 9, 12, 14, 15, 16});
  beginBattle();
  letBeaConquer({17});
  ASSERT_TRUE(comes([this] { return conquest.gain.has_value(); })) << "the report was in time";
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  wait(1);
  look("after-the-kings-fall");
  EXPECT_EQ(textAt("PartyGain/Words/Desc"), Lang::MSG("CONQUEST_GAIN_REFUSED"));
  EXPECT_FALSE(isShown("resultDefeatEffect"));
  EXPECT_FALSE(battle::hub()->ResultUIManager->toGuideButton->active()) << "nobody needs advice";

  for (const int battles : {0, 1}) {
    for (ConquestGameData::Member& one : conquest.Members) one.battles = battles;
    conquest.OnReported({.stage = 17, .isVoid = true});  // the king fell before this battle was reported
    EXPECT_EQ(textAt("PartyGain/Words/Desc"), Lang::MSG(battles ? "CONQUEST_GAIN_KING" : "CONQUEST_END_NO_SHARE"));
  }
}

TEST_F(ConquestTest, BattleCountsThoughKingFellDuringLostConnection) {
  play();
  letBeaConquer({3, 6, 9, 12, 14, 15, 16});
  wait();
  go("StagePanel/Stage17");
  go("StageDetail/StartPanel/BattlePanel/BattleButton", 0);
  strikeInBattle(raidBoss::overdue, 100);
  wait(2);  // until the damage is reported
  Nets::CONQUEST().Close();
  ASSERT_TRUE(arrives([this] { return bea->heard.find("true,false]") != std::string::npos; }));
  letBeaConquer({17});
  awaitServersClock();
  battle::hub()->gameTimeManager->SetTimeLimit(0);
  ASSERT_TRUE(app->runUntil([] { return isShown("startButton"); }, 200));
  ASSERT_TRUE(comes([this] { return conquest.result && (conquest.gain || conquest.isRefused); }));
  wait(1);
  look("counted-after-the-kings-fall");
  EXPECT_THAT(textAt("PartyGain/Words/Desc"), HasSubstr(Lang::MSG("CONQUEST_GAIN_KING")));
  EXPECT_GT(conquest.gain.value().stars, 0);
}

TEST_F(ConquestTest, BattleCountsThoughItEndsBeforeTheLogin) {
  play();
  beginBattle();
  party.CloseSocket();
  party.ConnectSocket();
  ASSERT_TRUE(arrives([] { return Nets::CONQUEST().IsOpen(); }));
  conquest.ReportBattle();  // the next frame sends the login
  ASSERT_TRUE(comes([this] { return conquest.gain || conquest.isRefused; }));
  EXPECT_FALSE(conquest.isRefused);
}

TEST_F(ConquestTest, KingsFallDuringBattleLeadsToResult) {
  play();
  beginBattle();
  letBeaConquer();
  wait(3);
  battle::hub()->battleManager->ClickExitButton();
  EXPECT_TRUE(comes([] { return isShown("LeaveButton"); }));
}

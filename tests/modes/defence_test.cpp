// Runs of the defence, reported to the real server.
#include "battle/buffs/ibuff.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/skill_commands.h"
#include "battle/hud/battle_manager.h"
#include "battle/story/event_scene_handler.h"
#include "core/tables/lang.h"
#include "core/ui/zq_color.h"
#include "data/records/record_manager.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "island_test.h"
#include "lobby/alarms/popup_alarm.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/defence/defence_buff_card_select.h"
#include "modes/war_island/defence/defence_factory_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/defence/defence_wave_script.h"

using namespace engine;

namespace {

struct DefenceTest : IslandTest {
  static DefenceManager& run() { return *DefenceManager::Instance(); }
  static DefenceBuffCardSelect& cards() { return *hub().defenceBuffSelectUI->get<DefenceBuffCardSelect>(); }
  static const ResultUIManager::Records& results() { return hub().ResultUIManager->resultUiDataList; }
  static Preparation bestRound(int round) {
    return [round](PlayerState& account) { account.record_info.TotalDefenceRound = round; };
  }
  static bool carries(const GameObject& hero, int buff) {
    return std::ranges::any_of(hero->get<StageBuffHandler>()->getActiveBuffs(),
                               [buff](const auto& each) { return each->Script->ID == buff; });
  }

  void startRun(const Preparation& preparation = {}) {
    enterIsland(preparation);
    go("ToDefence");
    startBattle();
  }
  // Plays until the story after the first round.
  void startRunWithTalk() {
    enterIsland();
    for (const TableRow<DefenceWaveScript>& row : DefenceWaveScript::GET_LIST())
      if (row->wave_kind == DefenceWaveScript::WAVE_AFTER) const_cast<DefenceWaveScript&>(*row).round = 1;
    go("ToDefence");
    startBattle();
    awaitWave();
    ASSERT_TRUE(playUntil([] { return run().isRoundTimePause && hub().stageEvent->IsEventPlaying(); }));
  }
  void awaitWave() {
    ASSERT_TRUE(playUntil([] { return !run().isRoundTimePause && !run().isStop; }));
  }
  void awaitCards() {
    ASSERT_TRUE(playUntil([] { return cards().isShow && run().isMonsterLoadingComplete; }));
    wait(1);
  }
  void take(int place) {
    go(format("Card{0}/Take", place));
    awaitWave();
  }
  // Deals this card at the position of its sort, in place of the drawn one.
  static void deal(int id) {
    const TableRow<DefenceBuffScript> card = DefenceBuffScript::GET(id);
    run().buffPoint = std::max(run().buffPoint, card->point);
    run().setBuffTarget(card->sort, DefenceManager::getBuffTarget(*card));
    cards().BuffList[card->sort]->setBuff(card);
    cards().BuffList[card->sort]->buttonEnabled(true);
  }
};

TEST(DefenceRulesTest, RoundsHaveThreeWavesAndTenthsOne) {
  struct Round {
    int number, firstWave, lastWave, rank;
  };
  for (const Round& round : {Round{1, 1, 3, 1},
                             {9, 25, 27, 9},
                             {10, 28, 28, 20},
                             {11, 29, 31, 22},
                             {39, 109, 111, 78},
                             {40, 112, 112, 120}}) {
    EXPECT_EQ(DefenceManager::calculationWave(round.number), round.firstWave);
    EXPECT_EQ(defence::rankOfRound(round.number), round.rank);
    for (int wave = round.firstWave; wave <= round.lastWave; ++wave) {
      EXPECT_EQ(DefenceManager::calculationRound(wave), round.number);
      EXPECT_EQ(DefenceManager::isLastWave(wave), wave == round.lastWave) << wave;
    }
  }
  EXPECT_FALSE(DefenceManager::isLastWave(0));
}

TEST_F(DefenceTest, WaveHasNameFromTable) {
  logIn();
  const TableRow<DefenceWaveScript> row = DefenceWaveScript::GET(101);
  EXPECT_EQ(DefenceWaveScript::GET_NAME(row->round, row->wave_kind), row->name);
  EXPECT_EQ(DefenceWaveScript::GET_NAME(row->round, 7), "");
}

TEST_F(DefenceTest, SpotsAreReusedIfTooFew) {
  logIn();
  MapJsonManager::SaveFileClass map;
  map.RL = {{.PX = 8}, {.PZ = 5, .C = true}, {.PX = -8}};
  const auto wave = DefenceSettingManager::getDefenceDoData(map, {101, 100, 101, 101}, 28);
  EXPECT_EQ(wave[1].PZ, 5) << "the boss's";
  EXPECT_EQ(wave[0].PX, -wave[2].PX);
  EXPECT_EQ(wave[0].PX, wave[3].PX);
  EXPECT_NEAR(wave[0].RY, wave[0].PX > 0 ? -90 : 90, 0.01);
}

TEST_F(DefenceTest, PageShowsNextStartAndBossRound) {
  enterIsland();
  const std::tuple<int, int, int> cases[] = {{0, 1, 10}, {7, 6, 10}, {10, 11, 20}, {100, 96, 100}};
  for (const auto& [best, firstRound, bossRound] : cases) {
    record().TotalDefenceRound = best;
    go("ToDefence");
    EXPECT_EQ(textAt("StartText"), format(Lang::MSG("DEFENCE_START_ROUND"), firstRound));
    EXPECT_EQ(textAt("BossTitle"), format("The boss of round {0}", bossRound));
    back();
  }
}

TEST_F(DefenceTest, ClockShowsRoundBeforeFight) {
  enterIsland();
  go("ToDefence");
  go("BattleButton", 0);
  ASSERT_TRUE(playUntil([] { return press("YesButton").empty(); }));
  awaitLoading();
  wait(0.1f);  // until the loading panel fades
  EXPECT_EQ(textAt("PVETitle/Clock/Minutes"), "5");
}

TEST_F(DefenceTest, CardsApplyUntilPlayerGivesUp) {
  startRun();
  awaitCards();
  EXPECT_EQ(textAt("Card4/SelectPoint"), ZQColor::SetColorHtml(ZQColor::GREEN, "(1P)"));
  EXPECT_TRUE(isShown("Card3/Lock"));
  for (std::size_t i = 0; i < party().size(); ++i)
    EXPECT_LT(length(party()[i]->position() - battle::play()->heroVecs()[i]), 0.1f) << "is home again";
  go("Setup");
  EXPECT_EQ(press("Switches/CHAIN_EFFECT"), "") << "the settings lie above the cards";
  hub().battleManager->CloseSettingPanel();
  wait(310);  // longer than the limit for a round
  take(DefenceManager::BUFF_NONE_INDEX);

  run().buffPoint = -1;  // the next round adds one point
  ASSERT_TRUE(playUntil([] { return cards().isShow; }));
  EXPECT_EQ(cards().Title->text(), format(Lang::MSG("DEFENCE_ROUND_HELD_POOR"), 2));
  cards().ClickNext();
  cards().ClickCard(0);
  awaitCards();  // neither press has taken a card, as there were none yet
  deal(11);
  take(1);
  EXPECT_EQ(run().buffPoint, 0);
  for (const GameObject& hero : party()) EXPECT_TRUE(carries(hero, 7311));

  const GameObject fallen = party()[2];
  strikeDown(fallen);
  awaitCards();
  EXPECT_FALSE(carries(party()[0], 7311)) << "it lasted one round";
  cards().BuffList[0]->setLoading();
  EXPECT_EQ(cards().BuffList[0]->SelectTitle->text(),
            ZQColor::SetColorHtml(ZQColor::YELLOW, Lang::MSG("DEFENCE_BUFF_SELECT_LOADING")));
  deal(3);
  take(0);
  ASSERT_TRUE(playUntil([&] { return status(fallen).curHp > 0; }));
  EXPECT_NEAR(status(fallen).curHp, status(fallen).GetBaseHP() / 2, 2);

  awaitCards();
  status(party()[1]).SetHP(10);
  deal(2);
  EXPECT_FALSE(hub().unitController->IsExistSupplyBox());
  take(0);
  EXPECT_TRUE(hub().unitController->IsExistSupplyBox());
  wait(0.5f);
  EXPECT_GT(status(party()[1]).curHp, status(party()[1]).GetBaseHP() / 3) << "the weakest was healed";

  awaitCards();
  go("AbortButton");
  go("NoButton");
  go("AbortButton");
  go("YesButton");
  awaitResult();
  EXPECT_EQ(results().size(), 5u);
  EXPECT_EQ(UserData::Instance()->Gold, stored().gold);
  returnToIsland();
  go("ToDefence");
  startBattle();
  EXPECT_EQ(run().round, 6);
}

TEST_F(DefenceTest, AttackingHeroWalksHomeAfterRound) {
  startRun();
  awaitWave();
  ASSERT_TRUE(playUntil([] { return run().isRoundTimePause; }));
  StageAnimationHandler& hero = *StageAnimationHandler::of(party()[0]);
  const Vec3 home = battle::play()->heroVecs()[0];
  ASSERT_TRUE(playUntil([&] {
    if (!hero.CheckPlayingAttackAndSkill()) hero.commandPlaySkill0({.place = home + Vec3(5, 0, 0)});
    return run().isRoundSetting;
  }));
  ASSERT_TRUE(hero.CheckPlayingAttackAndSkill());
  ASSERT_TRUE(playUntil([&, last = hero.object().position(), walked = false]() mutable {
    const Vec3 now = hero.object().position();
    EXPECT_TRUE(walked || now == last) << "he glides";
    last = now;
    walked = hero.GetNowState() == ActorState::MOVE;
    return distance(now, home) < 0.1f;
  }));
}

TEST_F(DefenceTest, LeavingAfterRoundShowsResult) {
  startRun();
  run().buffPoint = 10;
  awaitCards();
  EXPECT_EQ(run().buffPoint, 10) << "nobody can save more";
  back();
  go("YesButton");
  awaitResult();
  EXPECT_EQ(results().size(), 1u);
  returnToIsland();
  run().SetStartRound(1);
  EXPECT_EQ(run().buffPoint, 0);
}

TEST_F(DefenceTest, RevivalIsOfferedOnlyToTheFallen) {
  startRun();
  for (const TableRow<DefenceBuffScript>& card : DefenceBuffScript::GET_LIST())
    if (card->sort == 0 && card->target != DefenceBuffScript::LAST_DEATH)
      const_cast<DefenceBuffScript&>(*card).sort = DefenceBuffScript::Sort(DefenceManager::BUFF_NONE_INDEX);
  awaitCards();
  EXPECT_FALSE(cards().cardAt(0));
  take(DefenceManager::BUFF_NONE_INDEX);
  strikeDown(party()[0]);
  awaitCards();
  EXPECT_TRUE(cards().cardAt(0));
}

TEST_F(DefenceTest, LeavingDuringStoryShowsResult) {
  startRunWithTalk();
  back();
  go("YesButton");
  awaitResult();
  EXPECT_EQ(results().size(), 1u);
  EXPECT_EQ(stored().record_info.TotalDefence, 1);
}

TEST_F(DefenceTest, InvitationKeepsHeldRound) {
  startRunWithTalk();
  ConquestPartyManager::Instance()->Invite(0, "Bea");
  app->frames(20);
  ASSERT_EQ(press("PopupAlarm(Clone)/Okbutton"), "");
  EXPECT_EQ(takeBoxText(), Lang::MSG("BATTLE_PVE_END_QUESTION"));
  GameMaster::Instance()->ToConquestPartyRoom();
  app->frames(20);
  EXPECT_EQ(GameMaster::Instance()->LoadedScene, GameMaster::UIFLOW) << "without more talk";
  awaitLoading();
  EXPECT_EQ(stored().record_info.TotalDefence, 1);
}

TEST_F(DefenceTest, InvitationLeavesLoadingBattle) {
  enterIsland();
  go("ToDefence");
  ConquestPartyManager::Instance()->Invite(0, "Bea");
  app->frames(20);
  go("BattleButton", 0);
  ASSERT_TRUE(playUntil([] { return press("YesButton").empty(); }));
  ASSERT_TRUE(playUntil([] { return GameMaster::Instance()->LoadedScene != GameMaster::UIFLOW; }));
  EXPECT_EQ(press("PopupAlarm(Clone)/Okbutton"), "");
  EXPECT_TRUE(takeBoxText().ends_with(Lang::MSG("BATTLE_PVE_END_QUESTION")));
  GameMaster::Instance()->ToConquestPartyRoom();
  EXPECT_TRUE(playUntil([] { return GameMaster::Instance()->LoadedScene == GameMaster::UIFLOW; }));
}

TEST_F(DefenceTest, LastRoundWinsRun) {
  const int last = DefenceWaveScript::GET_LAST_ROUND();
  startRun(bestRound(last - 5) + prepared::heroesAt(900, 60));  // far stronger than heroes can be
  for (int round = last - 4; round < last - 1; ++round) {
    awaitCards();
    take(DefenceManager::BUFF_NONE_INDEX);
  }
  ASSERT_TRUE(playUntil([] { return cards().isShow; }));
  battle::play()->CheckGameEnd(false, false);  // as when a supply box is destroyed now
  awaitCards();
  take(DefenceManager::BUFF_NONE_INDEX);
  Units foes;
  hub().unitController->GetRedTeam(false, foes);
  const auto boss =
      std::ranges::find(foes, Unit::KIND::BOSS, [](const auto& foe) { return status(foe).getUnit()->kind; });
  ASSERT_NE(boss, foes.end());
  const int bossHP = status(*boss).GetBaseHP();
  awaitResult();
  EXPECT_EQ(results().size(), 5u);
  EXPECT_TRUE(results().back()->isWin);
  EXPECT_EQ(stored().record_info.TotalDefenceRound, last);

  returnToIsland();
  go("ToDefence");
  EXPECT_EQ(textAt("BossDesc"), format("?\n{0} {1:n0}", Lang::MSG("Hp"), bossHP)) << "as it was in the battle";
}

TEST_F(DefenceTest, UnitsOnMapAreIgnored) {
  MapJsonManager::SaveFileClass map =
      MapJsonManager::GetSaveJsonToObject(Resources::Load<TextAsset>("map/war_defence")->text);
  map.P.push_back({.ID = 101, .S = 1, .WN = 300});
  content->add("war_defence", toJson(map));
  startRun();
  expectInLog("the defence's map places units");
  awaitCards();
  EXPECT_TRUE(DefenceManager::isLastWave(run().WAVE_MAX));
  EXPECT_EQ(DefenceManager::calculationRound(run().WAVE_MAX), DefenceWaveScript::GET_LAST_ROUND());
  EXPECT_EQ(stored().record_info.TotalDefenceRound, 1);
}

TEST_F(DefenceTest, DefeatIsReportedButTimeoutIsNot) {
  startRun(bestRound(5));
  awaitWave();
  for (const GameObject& hero : party()) strikeDown(hero);
  awaitResult();
  ASSERT_EQ(results().size(), 1u);
  EXPECT_FALSE(results()[0]->isWin);
  EXPECT_EQ(stored().record_info.TotalDefenceRound, 5);

  returnToIsland();
  go("ToDefence");
  startBattle();
  awaitWave();
  hub().gameTimeManager->SetRoundTimeLimit(1);
  awaitResult();
  EXPECT_TRUE(results().empty());
  EXPECT_EQ(stored().record_info.TotalDefence, 1);
}

TEST_F(DefenceTest, LostRoundKeepsScore) {
  startRun(bestRound(5));
  awaitCards();
  take(DefenceManager::BUFF_NONE_INDEX);
  awaitWave();
  for (const GameObject& hero : party()) strikeDown(hero);
  awaitResult();
  ASSERT_EQ(results().size(), 2u);
  EXPECT_EQ(results()[1]->point, results()[0]->point);
}

TEST_F(DefenceTest, RefusedReportEndsRun) {
  startRun();
  forgetBattle();
  awaitResult();
  EXPECT_NE(takeBoxText(), "");
  EXPECT_TRUE(results().empty());
  EXPECT_FALSE(battle::play()->isResultPending());
  go("exitButton", 0);
  awaitLoading();
}

TEST_F(DefenceTest, GivingUpEndsPause) {
  startRun();
  awaitCards();
  go("AbortButton");
  hub().gameTimeManager->SetTimeType(GameTimeManager::PAUSE, true);
  EXPECT_EQ(press("YesButton"), "");
  ASSERT_GT(hub().gameTimeManager->GetTimeScale(), 0);
  awaitResult();
}

TEST_F(DefenceTest, RepeatedRunTakesCardsItself) {
  enterIsland();
  go("ToDefence");
  GameMaster::Instance()->IncRetry(LineupManager::DEFENCE);
  startBattle();
  ASSERT_TRUE(playUntil([] { return run().round == 2; }));
  awaitCards();
  go("AbortButton");
  go("NoButton");
  wait(5);
  EXPECT_TRUE(cards().isShow) << "the player has taken over";
  go("AbortButton");
  go("YesButton");
  HttpAgent::TIME_CHECK_CLEAR();  // its intervals use the wall clock
  awaitFight();
  EXPECT_EQ(stored().record_info.DailyDefencePlay, 2) << "only the first run was given up";
  for (const int next : {2, 3, 4}) {
    run().buffPoint = -1;  // so that no card is affordable
    ASSERT_TRUE(playUntil([=] { return run().round == next; }));
    EXPECT_EQ(run().buffPoint, 0);
  }
  hub().gameTimeManager->SetRoundTimeLimit(1);
  awaitResult();
  EXPECT_EQ(results().size(), 5u) << "the result is that of both runs";
}

}  // namespace

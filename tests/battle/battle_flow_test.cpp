/*
 * Plays stages from start to result and checks the walk between sections, pauses, time limits,
 * waves, entrances, defeat, victory and the return of absent heroes. A test that needs its own
 * layout adds it before starting the stage, then steps in by killing units or pausing the heroes'
 * AI and waits with playUntil for a state of the controller. Several tests rest on one rule: a
 * defeat during the walk takes effect only after arrival. The end has two stages, as isOver turns
 * true first and hasEnded follows once the closing scenes are done.
 */
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "battle_test.h"
#include "core/sound/sound_manager.h"
#include "core/sound_recorder.h"
#include "engine/scene/clock.h"
#include "engine/ui/text.h"
#include "net/http_agent.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "tutorial/talk_event.h"

using namespace engine;

namespace {

struct BattleFlowTest : BattleTest {
  ~BattleFlowTest() override { EXPECT_EQ(log.all(), ""); }

  static StageHeroManager& heroes() { return *factory().HeroManager; }
  // Sends damage through the same command as a hit, so the unit dies in the usual way, with its
  // delays. It is named as its own attacker, so no opponent is needed.
  static void kill(const GameObject& unit) {
    StageAnimationHandler::sendCommandDoDamageEvent(unit, {.attacker = unit, .damage = 9999999, .secondary = true});
  }
  static bool hasEnded() { return CommandManager::Instance()->commandMode == CommandManager::CLIENT; }
  static std::string lineOnShow() {
    const Ref<TalkEvent> box = findFirst<TalkEvent>();
    return box ? box->ChatTxt->text() : "";
  }
  void playUntilTheyWalk() {
    // A failed ASSERT_TRUE leaves only this helper; the calling test goes on after it.
    ASSERT_TRUE(playUntil([] { return controller().isScroll; }, 100));
  }
};

TEST_F(BattleFlowTest, PartyWalksOnWhenSectionIsCleared) {
  startStage(2, 2);
  playUntilTheyWalk();
  const GameObject first = heroes().heros[0];
  const float line = first->position().z;
  EXPECT_TRUE(controller().isBuffTimerPause());
  // forward().x reaches 1 when the hero faces along the section, at 90 degrees. Before and after
  // that it is smaller, so a drop from 0.8 to 0.7 means that the hero turned away or too far.
  float ahead = first->forward().x;
  for (int frame = 0; frame < 45; ++frame) {
    app->frame();
    EXPECT_GE(first->forward().x, ahead - 0.001f) << "turns no further";
    ahead = first->forward().x;
  }
  picture("section_move");
  EXPECT_NEAR(first->euler().y, 90, 0.1);
  EXPECT_NEAR(first->position().z, line, 0.01);

  // Waits for the camera as well as the section, since the camera's position is compared next.
  // Waves count from 0, so 1 is the second section.
  ASSERT_TRUE(playUntil([] { return !controller().CheckPlaySection() && !controller().isCameraScroll; }, 10));
  EXPECT_EQ(controller().wave(), 1);
  EXPECT_FALSE(controller().isBuffTimerPause());
  EXPECT_FLOAT_EQ(factory().CameraManager->object().position().x, controller().GetWaveStartPosX());
  for (const GameObject& hero : heroes().heros) EXPECT_TRUE(controller().IsInSectionRange(hero->position()));
}

TEST_F(BattleFlowTest, PauseHoldsDuringSectionMove) {
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 2 }, "BFPX": 3, "BFPZ": 7.5, "P": [
    { "ID": 101, "S": 1, "PX": 22, "PZ": 7, "DD": 0 }, { "ID": 101, "S": 2, "PX": 42, "PZ": 7, "DD": 0 } ] })");
  startStage(2, 2);
  // The heroes stand still, so the section is cleared exactly when the test kills its only enemy.
  StageAIHandler::pauseHeroAI();
  app->runFor(2);
  kill(hub().unitController->redTeam[0].unit);
  ASSERT_TRUE(playUntil([] { return controller().isPlayingSection; }, 10));
  hub().gameTimeManager->SetTimeType(GameTimeManager::PAUSE, true);
  const float paused = hub().gameTimeManager->GetTime();
  // The pause has to hold the walk without cancelling it: isScroll stays set and the battle time
  // doesn't move, and after the pause the party still arrives.
  app->frames(30);
  ASSERT_TRUE(controller().isScroll);
  EXPECT_EQ(hub().gameTimeManager->GetTime(), paused);

  hub().gameTimeManager->SetTimeType(GameTimeManager::PAUSE, false);
  EXPECT_TRUE(playUntil([] { return controller().wave() == 1; }, 10));
}

TEST_F(BattleFlowTest, LeavingDuringPauseRestoresSpeed) {
  startStage(2, 2);
  GameTimeManager& clock = *hub().gameTimeManager;
  // The slow motion is still running when the pause begins and the speed is reset. Its own end
  // comes during the next second and must not write an older scale over the 1.
  clock.playSlowCamera(0.2f);
  clock.SetTimeType(GameTimeManager::PAUSE, true);
  clock.SetDefaultTimeScale();
  app->runFor(1);
  EXPECT_EQ(clock.GetTimeScale(), 1) << "also when a slow motion ends later";
}

TEST_F(BattleFlowTest, PartyKilledDuringMoveLosesOnArrival) {
  startStage(2, 2);
  playUntilTheyWalk();
  // Nobody is left alive to finish the walk. The move has to end all the same, or the battle would
  // never be decided.
  for (const GameObject& hero : heroes().heros) kill(hero);
  ASSERT_TRUE(playUntil(hasEnded, 20));
  EXPECT_TRUE(hub().ResultDefeat->active());
}

TEST_F(BattleFlowTest, DefeatDuringMoveIsPostponed) {
  startStage(2, 2);
  playUntilTheyWalk();
  // The request can't be carried out during the move, so it has to be remembered and applied once
  // isPlayingSection is false.
  controller().CheckGameEnd(true, true);  // called only once, as after a helper's death
  EXPECT_FALSE(controller().isOver);
  ASSERT_TRUE(playUntil([] { return !controller().isPlayingSection; }, 10));
  EXPECT_TRUE(controller().isOver);
  ASSERT_TRUE(playUntil(hasEnded, 20));
  EXPECT_TRUE(hub().ResultDefeat->active());
}

TEST_F(BattleFlowTest, TimeoutIsAnnouncedOnceAndLosesBattle) {
  startStage(2, 2);
  playUntilTheyWalk();
  hub().gameTimeManager->SetTimeLimit(0.1f);
  app->runFor(0.2f);
  const Ref<TalkEvent> box = findFirst<TalkEvent>();
  ASSERT_TRUE(box);
  ASSERT_TRUE(playUntil([box] { return !box->isTyping(); }, 5));
  EXPECT_NE(lineOnShow().find(StageEventScript::GET(5000)->descriptions[0]), std::string::npos);
  picture("time_over");

  // A marker in place of the announcement: if the timeout were announced again, its text would
  // overwrite this.
  box->ChatTxt->setText("read");
  ASSERT_TRUE(playUntil([] { return controller().isOver; }, 10));
  EXPECT_EQ(box->ChatTxt->text(), "read");
  // The battle clock has to stop with isOver, not only when the result is shown.
  const float stopped = hub().gameTimeManager->GetTime();
  ASSERT_TRUE(playUntil(hasEnded, 20));
  EXPECT_TRUE(hub().ResultDefeat->active());
  EXPECT_EQ(hub().gameTimeManager->GetTime(), stopped);
}

TEST_F(BattleFlowTest, DefeatStoryCanBeReadBeforeResult) {
  startStage(1, 2);
  hub().gameTimeManager->SetTimeLimit(0.1f);
  ASSERT_TRUE(playUntil(hasEnded, 20));
  EXPECT_FALSE(hub().stageEvent->object().getInChildren<TalkEvent>()->object().active());

  // Removes the first battle, so that the search below can't find its talk box.
  destroy(master->battleResource);
  startStage(3, 1);
  kill(hub().unitController->GetLinkUnit());
  const Ref<TalkEvent> box = findFirst<TalkEvent>();
  ASSERT_TRUE(box && box->isTyping());
  ASSERT_TRUE(playUntil([box] { return !box->isTyping(); }, 10));
  // The line is fully written and another second has passed, yet the result must wait, which
  // leaves the player time to read.
  app->runFor(1);
  EXPECT_FALSE(hasEnded()) << "the friend who has fallen is spoken of";
}

TEST_F(BattleFlowTest, WavesComeOnTimeAndLastOneEndsBattle) {
  content->add("6-2", R"({ "S": { "SS": 1, "ES": 1, "WC": 3, "WT": 10 }, "BFPX": 7, "BFPZ": 7.5, "P": [
    { "ID": 101, "S": 1, "PX": 20, "PZ": 7, "DD": 0, "WN": 0 }, { "ID": 101, "S": 2, "PX": 20, "PZ": 7, "DD": 0, "WN": 1 },
    { "ID": 101, "S": 3, "PX": 20, "PZ": 7, "DD": 0, "WN": 2, "T": 1 } ] })");
  setLineup({1});
  startStage(6, 2);
  // With a game time of 5 here, begun is 3.5, and the first enemy is expected to move at 5.5, give
  // or take 0.15. The later ones follow 12 seconds apart.
  const double begun = gameClock().gameTime - 1.5;  // the clock starts after the entrance
  const auto mob = [](std::size_t i) { return StageAIHandler::of(hub().unitController->redTeam[i].unit); };
  const StageAIHandler *first = mob(0), *second = mob(1), *last = mob(2);
  for (const auto& [enemy, time] : {std::pair(first, 2), std::pair(second, 14), std::pair(last, 26)}) {
    // The condition also pauses the heroes' AI each time it is checked, so that heroes who come in
    // meanwhile don't kill an enemy before its start is measured.
    ASSERT_TRUE(playUntil([ai = enemy] { return StageAIHandler::pauseHeroAI(), ai->isStartMobMove; }, 30));
    EXPECT_NEAR(gameClock().gameTime - begun, time, 0.15);
    // The heroes don't fight back during the waits, so their health is refilled to keep the party
    // from losing.
    heroes().SetDefaultHP();
  }
  picture("waves");

  // With two of the three enemies dead, the field may look cleared while the last is on its way.
  // Only after the heroes have resumed and beaten it may the battle be won.
  kill(first->object());
  kill(second->object());
  app->frames(2);
  EXPECT_FALSE(controller().isOver) << "the last wave is still to enter";
  StageAIHandler::resumeHeroAI();
  EXPECT_TRUE(playUntil([] { return hub().ResultWin->active(); }, 60));
}

TEST_F(BattleFlowTest, BossOfFirstSectionEntersDespiteLaterBoss) {
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 2 }, "BFPX": 7, "BFPZ": 7.5, "P": [
    { "ID": 100, "S": 1, "PX": 18, "PZ": 7, "DD": 0, "RY": 270 }, { "ID": 200, "S": 2, "PX": 42, "PZ": 7, "DD": 0, "RY": 270 } ] })");
  // Uses loadStage, as the boss's entrance has to be seen from its beginning. Both bosses are in
  // the layout, and the one of the current section has to be taken, not the one listed last.
  loadStage(2, 2);
  const GameObject boss = hub().unitController->findUnit(100);
  EXPECT_TRUE(controller().isPlayingBossDirection);
  ASSERT_TRUE(playUntil([&boss] { return StageAIHandler::of(boss)->isStart(); }, 20));
  EXPECT_EQ(hub().unitController->boss, boss);
}

TEST_F(BattleFlowTest, WinnersCheerThenLeaveUnderResultEffect) {
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 3, "BFPZ": 7.5, "P": [
    { "ID": 101, "S": 1, "PX": 20, "PZ": 7, "DD": 0 } ] })");
  startStage(2, 2);
  // Has to exist before the victory, since the cheers are counted from what it has heard.
  const SoundRecorder heard;
  const GameObject blot = hub().unitController->findUnit(101);
  StageAIHandler::of(blot)->aniHandler->playSummon(102, 1, Unit::BUFF_POSITION::ATTACKER_RANDOM, blot);
  kill(blot);
  ASSERT_TRUE(playUntil([] { return controller().isOver; }, 1)) << "what it has summoned doesn't count";
  const Units& party = heroes().heros;
  const auto cheers = [](const auto& hero) {
    return StageAIHandler::of(hero)->aniHandler->GetNowState() == ActorState::CHEER;
  };
  // The order is checked step by step: all cheer, then the result appears while the last hero is
  // still there, and within about a second that hero is gone too.
  ASSERT_TRUE(playUntil([&] { return std::ranges::all_of(party, cheers); }));
  EXPECT_FALSE(hub().ResultWin->active());
  ASSERT_TRUE(playUntil([] { return hub().ResultWin->active(); }));
  EXPECT_TRUE(party.back()->active());
  app->runFor(0.3f);
  picture("victory");
  ASSERT_TRUE(playUntil([&] { return !party.back()->active(); }, 0.8f));
  EXPECT_TRUE(hub().ResultWin->active());
  // One cheer for each hero: a party of five gives five, so a repeated sound would fail as well as
  // a missing one.
  EXPECT_EQ(std::ranges::count_if(heard.all, [](const auto& name) { return name.starts_with("cheer_"); }),
            int(party.size()));
}

TEST_F(BattleFlowTest, LineOutUnitsStayAndLeaveAtTheEnd) {
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 3, "BFPZ": 7.5, "P": [
    { "ID": 101, "S": 1, "PX": 20, "PZ": 7, "DD": 0 }, { "ID": 9035, "S": 1, "PX": 22, "PZ": 14, "DD": 0, "LO": true } ] })");
  startStage(2, 2);
  StageAIHandler::pauseHeroAI();
  const GameObject blot = hub().unitController->findUnit(101), boat = hub().unitController->findUnit(9035);
  const StageAIHandler& ai = *StageAIHandler::of(boat);
  const Vec3 mooring = boat->position();
  ASSERT_TRUE(playUntil([&] { return ai.isStart() && ai.target; }, 10));
  // Looks six times over three seconds. The unit has a target all along, which would make another
  // one walk toward it.
  for (int i = 0; i < 6; ++i) {
    app->runFor(0.5f);
    EXPECT_NE(ai.aniHandler->GetNowState(), ActorState::MOVE);
  }
  EXPECT_EQ(boat->position(), mooring);

  kill(blot);
  // Tests the unit before its state, because ai refers to a component of the unit, which may be
  // gone by then.
  const auto isFalling = [&] { return boat && ai.aniHandler->GetNowState() == ActorState::DEATH; };
  ASSERT_TRUE(playUntil([&] { return isFalling() || hasEnded(); }));
  EXPECT_FALSE(isFalling());
  // The unit has either disappeared or left its place; staying there until the result would fail.
  EXPECT_FALSE(boat && boat->position() == mooring);
}

TEST_F(BattleFlowTest, MonsterHitDuringEntranceStaysHurt) {
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 3, "BFPZ": 7.5, "P": [
    { "ID": 101, "S": 1, "PX": 16, "PZ": 7, "RY": 270, "DK": 1, "DD": 7, "T": 2 } ] })");
  startStage(2, 2);
  StageAIHandler::pauseHeroAI();
  const GameObject blot = hub().unitController->redTeam[0].unit;
  const StageAIHandler* ai = StageAIHandler::of(blot);
  // Picks the moment between joining the battle and being ready, when the unit can already be hit.
  // If the end of the entrance refilled its health, a base of 5000 would show 5000 instead of
  // 4900.
  ASSERT_TRUE(playUntil([ai] { return ai->isAddMobsList; }, 10));
  ASSERT_FALSE(ai->isStart());
  StageAnimationHandler::sendCommandDoDamageEvent(blot, {.attacker = blot, .damage = 100, .secondary = true});
  ASSERT_TRUE(playUntil([ai] { return ai->isStart(); }, 10));
  EXPECT_EQ(ai->status->curHp, ai->status->GetBaseHP() - 100);
}

TEST_F(BattleFlowTest, ReplayShowsResultWithoutReport) {
  startStage(2, 2);
  ASSERT_TRUE(playUntil(hasEnded));
  EXPECT_TRUE(controller().isResultPending());
  destroy(master->battleResource);
  // A copy, because the replay must leave the recorded log as it was.
  const std::string recorded = UIDataManager::Instance()->battleLog;

  startStage(2, 2, {.mode = CommandManager::REPLAY});
  // The first battle ends with its result pending. A replay has nothing to report, so its result
  // has to be ready without any HttpAgent being created.
  ASSERT_TRUE(playUntil([] { return controller().isOver && !controller().isResultPending(); }));
  EXPECT_FALSE(findFirst<HttpAgent>());
  EXPECT_TRUE(hub().ResultUIManager->resultUiData->isWin);
  EXPECT_EQ(UIDataManager::Instance()->battleLog, recorded);
  picture("result");
}

TEST_F(BattleFlowTest, SwappedHeroReturnsToFreePlace) {
  openField();
  const GameObject maren = place(1, BLUE, {8, 0, 7});
  heroes().ChangeHero(maren, false, false);
  EXPECT_FALSE(maren->active());
  // The only hero is off the field but not dead, so the party isn't defeated.
  EXPECT_FALSE(heroes().CheckBlueDefeat());

  heroes().ChangeHero(maren, true, true);
  EXPECT_TRUE(maren->active());
  // The hero comes back at the middle of the field, not at (8, 0, 7), where it was taken out.
  EXPECT_EQ(maren->position(), Vec3(12, 0, 7.5f));
  app->runFor(3);
  EXPECT_FALSE(StageAIHandler::of(maren)->isPause);
  EXPECT_FALSE(controller().IsEmptyPosition(maren->position(), 0.5f));
  EXPECT_TRUE(controller().IsEmptyPosition({3, 0, 3}, 0.5f));
  // No unit was placed there, so the refusal comes from the limits of the section.
  EXPECT_FALSE(controller().IsEmptyPosition({27, 0, 3}, 0.5f));
}

TEST_F(BattleFlowTest, BanishedHeroReturnsInNextSection) {
  constexpr int banishment = 166;  // for 4 seconds
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 2 }, "BFPX": 3, "BFPZ": 7.5, "P": [
    { "ID": 101, "S": 1, "PX": 22, "PZ": 7, "DD": 0 }, { "ID": 307, "S": 2, "PX": 42, "PZ": 7, "DD": 0 } ] })");
  startStage(2, 2);
  StageAIHandler::pauseHeroAI();
  const GameObject blot = hub().unitController->findUnit(101), hero = heroes().heros[1];
  hero->get<StageBuffHandler>()->addActiveBuff(banishment, blot);
  // Three of the four seconds pass before the section is cleared, so the banishment runs out
  // around the move. The hero must come back in the new section, not at the place it left.
  app->runFor(3);
  kill(blot);
  ASSERT_TRUE(playUntil([&] { return hero->active(); }, 10));
  EXPECT_EQ(controller().wave(), 1);
  EXPECT_TRUE(controller().IsInSectionRange(hero->position()));
}

TEST_F(BattleFlowTest, HeroKilledOnReturnGivesNoBuffs) {
  openField();
  const GameObject tobin = place(2, BLUE, {6, 0, 7}, NO_AI), oda = place(3, BLUE, {8, 0, 7});
  // Counts the passive buffs on the first hero whose Attacker is the second one.
  const auto gifts = [&] {
    return std::ranges::count(tobin->get<StageBuffHandler>()->getPassiveBuffs(), oda, &IBuff::Attacker);
  };
  heroes().ChangeHero(oda, false, false);
  heroes().ChangeHero(oda, true, true);
  EXPECT_GT(gifts(), 0);
  kill(oda);
  // Lets the rest of the return run its course. Steps that come late must not give the buffs again
  // on behalf of a dead hero.
  app->runFor(4);
  EXPECT_EQ(gifts(), 0);
}

TEST_F(BattleFlowTest, PartyFiguresSkipEmptySlotsAndDead) {
  openField();
  const GameObject maren = place(1, BLUE, {8, 0, 7}, NO_AI);
  heroes().setHeros(nullptr, 1);
  const GameObject tobin = place(2, BLUE, {6, 0, 7}, NO_AI);
  EXPECT_EQ(heroes().getHeroNo(tobin), 2);
  // The answer keeps the order and length of the request: 7 isn't in the party and 0 stands for no
  // hero, so both places are null, and 2 is found behind the empty slot.
  EXPECT_EQ(heroes().getHeroNo(nullptr), -1);
  EXPECT_EQ(heroes().GetChainAttackers(std::array{7, 0, 2}, true, LineupManager::ENEMY::MAX),
            (Units{nullptr, nullptr, tobin}));

  kill(tobin);
  app->runFor(3);
  // Refilling health must not count the dead hero as alive; the sum below has just one survivor.
  heroes().SetDefaultHP();
  for (const GameObject& slot : {GameObject(), GameObject(), maren})
    heroes().setHeros(slot, 0);  // the sixth isn't ours
  *tobin->get<StageUnitStatus>()->dmgStat = {.commonGetDamage = 8450, .commonGiveDamage = 0.9f};
  *maren->get<StageUnitStatus>()->dmgStat = {.commonGiveDamage = 10.7f, .skillGiveDamage = 20.6f, .killCount = 12};
  hub().gameTimeManager->SetTimeLimit(86.2f);
  master->IsChallenge = true;
  master->SelectedStageNow = 3;
  master->handOverMode();
  // 86.2 seconds round up to 87. One of our heroes lives, and 12 were killed. Damage dealt is cut
  // to a whole number per hero: 10.7 + 20.6 gives 31 and 0.9 gives 0, while cutting only the total
  // of 32.2 would give 32. The damage taken by the dead hero still counts, and the sixth slot adds
  // nothing.
  EXPECT_EQ(controller().calculationResultPoint(), "(87*100+1*10000+12*100+31+8450)*1.2");
}

}  // namespace

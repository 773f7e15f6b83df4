/*
 * Follows a hit from its landing to its last effects: the damage and its statistics, reflection
 * and draining, and then death, revival and removal. The tests share a hero and a monster standing
 * 4 apart and mostly act on them through hit, kill and give. Losses add up over a test, so an
 * expected value often contains what earlier steps left. Dying has stages: the state changes at
 * once, while hiding or removal follows later, and those checks wait with a time limit.
 */
#include "battle/commands/life_commands.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/floating_number.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/units/actor_state_skill.h"
#include "battle/units/stage_unit_controller.h"
#include "core/base/mathfx.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "engine/scene/world.h"
#include "engine/view/things.h"
#include "unit_action_test.h"

using namespace engine;
using enum ActorState;
using enum Unit::BUFF_KIND;

using UnitDamageTest = UnitActionTest;
using UnitDeathTest = UnitActionTest;

TEST_F(UnitDamageTest, HitIsAppliedShownAndCounted) {
  // The same figures have to appear on both sides, as damage given by the hero and as damage taken
  // by the monster.
  hit(monster, hero, 40);
  EXPECT_EQ(lost(monster), 40);
  EXPECT_EQ(monster->GetNowState(), DAMAGE);
  EXPECT_EQ(findAll<DamageFontHandler>().size(), 1u);
  EXPECT_TRUE(reaches(monster, IDLE, 1));

  StageAnimationHandler::sendCommandDoDamageEvent(monster->object(),
                                                  {.attacker = hero->object(), .damage = 7, .skill = true});
  const StageUnitStatus::DamageStat &given = *hero->status->dmgStat, &taken = *monster->status->dmgStat;
  EXPECT_EQ(std::tuple(given.skillGiveDamage, given.commonGiveDamage, given.commonAttackCount), std::tuple(40, 7, 1));
  EXPECT_EQ(std::tuple(taken.skillGetDamage, taken.commonGetDamage, taken.commonDamageCount), std::tuple(40, 7, 1));
}

TEST_F(UnitDamageTest, SkillDamageIsSharedAmongHits) {
  Clip flurry;
  flurry.length = 1;
  // Three of the four events deal damage: two DamageEvents and the ThrowEvent. The effect event
  // must not count, or the damage would be split into four.
  flurry.events = {{"DamageEvent", 0.1f}, {"FxEffectEvent", 0.2f}, {"ThrowEvent", 0.3f}, {"DamageEvent", 0.4f}};
  const GameObject model = create("Striker");
  model->add<ClipPlayer>()->add(flurry, "skill0");
  model->add<StageUnitStatus>()->SetHeroData(hero->herodata);
  const Fighter striker = model->add<StageAnimationHandler>();
  striker->doStart();
  EXPECT_EQ(striker->enableNormalSkills, std::vector{0});
  // A skill without a clip counts as one hit, so that its damage is divided by 1.
  EXPECT_EQ(striker->getHitCount(1), 1);

  // Both calls start from the same seed and so make the same random draws; the only difference
  // left is the division.
  seedRandom(5);
  const int whole = monster->setCollisionDamage(model).damage;
  seedRandom(5);
  // Guards the next check: with a whole of 2 the share would be 0, and the comparison would prove
  // little.
  EXPECT_GT(whole, 3);
  // Integer division drops the remainder, so a whole of 100 gives 33 for each hit.
  EXPECT_EQ(monster->setDamage(model).damage, whole / 3);
}

TEST_F(UnitDamageTest, KnockdownRaisesDamageInvulnerabilityBlocksIt) {
  // Lying units take half as much again: 40 becomes 60. The hit leaves the monster in KNOCKDOWN
  // instead of making it flinch.
  monster->SendKnockDown(hero->object(), 0);
  hit(monster, hero, 40);
  EXPECT_EQ(lost(monster), 60);
  EXPECT_EQ(monster->GetNowState(), KNOCKDOWN);

  give(monster, BUFF_SUPER_DEF, 0);
  hit(monster, hero, 40);
  // A negative regeneration takes hit points without a hit, and invulnerability has to stop that
  // way as well.
  monster->playRegenHP(-40);
  EXPECT_EQ(lost(monster), 60);
}

TEST_F(UnitDamageTest, ChainHitsApplyAtChainEnd) {
  hero->SetState(SKILL_CHAIN, ActorStateSKILL_CHAIN::Parameters{placeOf(hero), GameObject(monster->object())});
  // Within the chain the hits are only collected, at half their value: 100 and 31 give 50 and 15,
  // together 65, while the monster has lost nothing yet.
  hit(monster, hero, 100);
  hit(monster, hero, 31);
  EXPECT_EQ(lost(monster), 0);
  EXPECT_EQ(monster->GetChainAttackDamageByActor(hero->object()), 65);
  EXPECT_EQ(monster->GetChainAttackDamageByActor(monster->object()), 0);

  monster->ShowChainAttackTotalDamage();
  // The second call must find nothing left to apply, or the monster would lose 130.
  monster->ShowChainAttackTotalDamage();
  EXPECT_EQ(lost(monster), 65);
}

TEST_F(UnitDamageTest, ReflectedDamageIsNotReflectedAgain) {
  // Makes room for healing: it stops at full hit points, so a hero who had lost only 50 could not
  // show the 102 gained below.
  hero->playRegenHP(-500);
  give(hero, BUFF_REVERSE_DAMAGE, 50);
  give(monster, BUFF_REVERSE_DAMAGE, 25);
  // 25% of 200 comes back, so the hero goes from 500 to 550. His own 50% must not answer those 50,
  // and the monster stays at 200.
  hit(monster, hero, 200);
  EXPECT_EQ(std::pair(lost(hero), lost(monster)), std::pair(550, 200));

  give(hero, BUFF_RATE_HP_DRAIN, 50);
  give(monster, BUFF_RATE_HP_DAMAGE_DRAIN, 12.5f);
  // The hero drains 50% of 204, which is 102, and takes 25% of it back, which is 51. The monster
  // loses 204 more but regains 12.5%, which is 25.5 cut to 25.
  hit(monster, hero, 204);
  EXPECT_EQ(std::pair(lost(hero), lost(monster)), std::pair(550 - 102 + 51, 404 - 25));
  // The hero loses 200 and sends back 100. If reflected damage counted for draining, he would
  // regain 50 of it and the monster 12.
  hit(hero, monster, 200);
  EXPECT_EQ(std::pair(lost(hero), lost(monster)), std::pair(499 + 200, 379 + 100)) << "a reflection heals nobody";
}

TEST_F(UnitDamageTest, HealingIsLimitedAndHurtsCursed) {
  hit(hero, monster, 100);
  hero->playRegenHP(30);
  EXPECT_EQ(lost(hero), 70);
  // Half of the base hit points is more than the 70 missing, so the surplus is lost.
  hero->playRegenHPRate(50);
  EXPECT_EQ(lost(hero), 0);

  give(hero, BUFF_CURSE_DAMAGE, 0);
  // Under the curse the sign turns round, and a gain of 30 becomes a loss of 30.
  hero->playRegenHP(30);
  EXPECT_EQ(lost(hero), 30);
}

TEST_F(UnitDamageTest, DamageDrainHealsInThreeParts) {
  hit(hero, monster, 100);
  // 50% of 120 is 60, which brings the loss from 100 down to 40. One part has to arrive at once
  // and the rest over time, so the value lies between the two at first.
  hero->playHPDamageDrain(50, 120);
  EXPECT_LT(lost(hero), 100);
  EXPECT_GT(lost(hero), 40);
  app->runFor(2);
  EXPECT_EQ(lost(hero), 40);
}

TEST_F(UnitDamageTest, HitWakesSleepingUnit) {
  give(monster, BUFF_SLEEP, 0);
  // A hit without damage leaves the sleeper alone; a single point wakes it.
  hit(monster, hero, 0);
  EXPECT_TRUE(monster->isSleep);
  // A hit with no chance effect must not use up a random draw, or later results for the same seed
  // would shift.
  const std::int64_t seed = Mathfx::seed;
  hit(monster, hero, 1);
  EXPECT_FALSE(monster->isDebuffMove());
  EXPECT_EQ(Mathfx::seed, seed);

  // 99 is still a chance and not a certainty, so now the hit has to draw and the seed moves on.
  give(hero, BUFF_RATE_STUN, 99);
  hit(monster, hero, 1);
  EXPECT_TRUE(monster->isStun);
  EXPECT_NE(Mathfx::seed, seed);

  monster->SendKnockDown(hero->object(), 0);
  give(monster, BUFF_SLEEP, 0);
  hit(monster, hero, 1);
  EXPECT_FALSE(monster->buffHandler->getBuffExist(BUFF_SLEEP)) << "also one who lies";
}

TEST_F(UnitDamageTest, DelayedHitNeedsLivingAttacker) {
  // The delays are 1 s and 10 s: the first is checked just before and just after it is due, the
  // second only after its attacker has died.
  monster->doTimeLimitDamage(hero->object(), 2, 1);
  hero->doTimeLimitDamage(monster->object(), 2, 10);
  app->runFor(0.9f);
  EXPECT_EQ(lost(monster), 0);
  app->runFor(0.2f);
  EXPECT_GT(lost(monster), 100);

  kill(monster, hero);
  // Runs past the 10 s of the second hit, which must not land because the monster is dead.
  app->runFor(11);
  EXPECT_EQ(hero->status->dmgStat->skillGetDamage, 0);
}

TEST_F(UnitDeathTest, DeadMonsterDropsBuffAndDissolves) {
  const Fighter refill = put(106, RED, {14, 0, 7}), twin = put(106, RED, {16, 0, 7});
  // Reads how far a body has dissolved, where 0 is untouched.
  const auto gone = [](const Fighter& unit) {
    return unit->actorFxEvent->actorrenderer->material().floats["_SliceAmount"];
  };
  // The hero has to be hurt first, since the dropped buff heals and would have no effect on full
  // hit points.
  hit(hero, monster, 1000);
  kill(refill, hero);
  EXPECT_EQ(refill->GetNowState(), DEATH);
  EXPECT_FALSE(refill->heroCollider->isEnabled());
  EXPECT_EQ(hero->status->dmgStat->killCount, 1);
  EXPECT_LT(lost(hero), 1000);

  ASSERT_TRUE(playUntil([&] { return gone(refill) > 0.5f; }, 10));
  // The twin has the same unit id, so this shows that dissolving one unit doesn't touch the
  // material of another.
  EXPECT_EQ(gone(twin), 0);
  EXPECT_TRUE(playUntil([&] { return !refill; }, 1));
  // The monster and the twin remain; a dissolved unit has to leave the team list too.
  EXPECT_EQ(hub().unitController->redTeam.size(), 2u);
}

TEST_F(UnitDeathTest, DeadHeroHealsFriendsAndIsHidden) {
  const Fighter mourner = put(tobinId, BLUE, {6, 0, 7});
  hit(mourner, monster, 1000);
  give(mourner, BUFF_GET_REGEN_HP_TEAM_DIE, 10);
  give(hero, BUFF_DEATH_GIVE_HP, 2.5f);
  kill(hero, monster);
  // The mourner's own 10% and the dying hero's 2.5% add up to 12.5% of the base hit points, which
  // is one eighth.
  EXPECT_EQ(lost(mourner), 1000 - mourner->status->GetBaseHP() / 8);
  EXPECT_TRUE(playUntil([&] { return !hero->object().active(); }, 10));
  EXPECT_EQ(hero->GetNowState(), DEATH);
}

TEST_F(UnitDeathTest, RevivalWorksOnce) {
  give(hero, BUFF_REVIVAL, 50, 100, {}, 1);
  // The hero dies in the middle of a charge, so the charge has to end with the fall and not go on
  // after the revival.
  hero->chargeAttack(10);
  kill(hero, monster);
  EXPECT_EQ(hero->GetNowState(), REVIVAL);
  EXPECT_FALSE(hero->isCharging);
  // A fall that ends in a revival is not counted as a kill.
  EXPECT_EQ(monster->status->dmgStat->killCount, 0);

  ASSERT_TRUE(reaches(hero, INIT));
  EXPECT_NEAR(lost(hero), hero->status->GetBaseHP() / 2, 30);  // hit points also regenerate
  EXPECT_TRUE(hero->heroCollider->isEnabled());
  EXPECT_TRUE(playUntil([&] { return lost(monster) > 0; }, 20));  // the hero fights again
  // The buff was good for one revival, so the second fall is final.
  kill(hero, monster);
  EXPECT_EQ(hero->GetNowState(), DEATH);
}

TEST_F(UnitDeathTest, RevivedUnitKeepsStunAndFear) {
  for (const auto& [kind, state] : {std::pair(BUFF_STUN, IDLE_BATTLE), {BUFF_FEAR, FEARRUN}}) {
    // A new unit for each pass, because the one before has used up its revival.
    const Fighter unit = put(tobinId, BLUE, {6, 0, 7});
    give(unit, BUFF_REVIVAL, 50, 100, {}, 1);
    kill(unit, monster);
    ASSERT_EQ(unit->GetNowState(), REVIVAL);
    // Given while the unit is still in REVIVAL. Getting up must not wipe out the effect: a stunned
    // unit then stands, and a frightened one runs.
    give(unit, kind, 0, 100, monster);
    ASSERT_TRUE(reaches(unit, INIT));
    app->frames(2);
    EXPECT_EQ(unit->GetNowState(), state);
  }
}

TEST_F(UnitDeathTest, SupportRevivalWorksOnce) {
  const Fighter second = put(tobinId, BLUE, {6, 0, 7}), supporter = put(3, BLUE, {4, 0, 7});
  give(supporter, BUFF_SUPPORT_REVIVAL, 30, 100, {}, 1);
  // The supporter revives the first to fall and has nothing left for the second.
  kill(hero, monster);
  kill(second, monster);
  EXPECT_EQ(std::pair(hero->GetNowState(), second->GetNowState()), std::pair(REVIVAL, DEATH));

  const Fighter third = put(tobinId, BLUE, {6, 0, 9}), fallen = put(3, BLUE, {4, 0, 9});
  give(fallen, BUFF_SUPPORT_REVIVAL, 30, 100, {}, 1);
  // The supporter falls before the unit it could have helped, so its unused buff no longer counts.
  kill(fallen, monster);
  kill(third, monster);
  EXPECT_EQ(third->GetNowState(), DEATH);

  give(supporter, BUFF_REVIVAL, 30, 100, {}, 1);
  // After the end of the battle not even a unit's own unused revival works.
  controller().isOver = true;
  kill(supporter, monster);
  EXPECT_EQ(supporter->GetNowState(), DEATH);
}

TEST_F(UnitDeathTest, RevivalIsCancelledByDefeat) {
  give(hero, BUFF_REVIVAL, 50, 100, {}, 1);
  kill(hero, monster);
  ASSERT_EQ(hero->GetNowState(), REVIVAL);
  controller().isOver = true;
  // The battle is lost while the hero is rising, so this check has to turn the revival into a
  // death that ends with him hidden.
  hero->checkDie(nullptr);
  EXPECT_TRUE(playUntil([&] { return !hero->object().active(); }, 10));
  EXPECT_TRUE(hero->status->isDie());
}

TEST_F(UnitDeathTest, DefenceKeepsFallenHeroRevivable) {
  setMode(GameMaster::WARISLAND_DEFENCE);
  kill(hero, monster);
  // Only the mode at the moment of death matters: the hero stays revivable although the mode is
  // changed back at once.
  setMode(GameMaster::STAGE);
  EXPECT_EQ(hero->GetNowState(), DEATH_DEALY);
  ASSERT_TRUE(playUntil([&] { return !hero->object().active(); }, 10));
  EXPECT_EQ(hub().unitController->getBlueLastDie(), GameObject(hero->object()));

  // The fallen hero has been hidden by now and has to be active again before the command can reach
  // him. Once revived, he is no longer remembered as the last one fallen.
  hero->object().setActive(true);
  Command::send(hero->object(), commands::Revival{.percent = 100});
  ASSERT_TRUE(reaches(hero, INIT));
  EXPECT_EQ(lost(hero), 0);
  EXPECT_FALSE(hub().unitController->getBlueLastDie());
}

TEST_F(UnitDeathTest, BrokenBoxStillCountsHit) {
  const Fighter box = put(supplyBox, RED, {10, 0, 7});
  hit(hero, monster, 500);
  give(hero, BUFF_RATE_HP_DRAIN, 10);
  // Both effects are certain, so they come due on a box that this same hit has removed; they must
  // do no harm then.
  give(hero, BUFF_RATE_STUN, 100);
  give(hero, BUFF_RATE_KNOCK_DOWN, 100);
  hit(box, hero, 1000);
  EXPECT_FALSE(box);
  EXPECT_EQ(hero->status->dmgStat->skillGiveDamage, 1000);
  // The drain is 10% of the 1000 dealt, although the box is gone: 500 lost less 100 gives 400.
  EXPECT_NEAR(lost(hero), 400, 1);
}

TEST_F(UnitDeathTest, SoloDropBuffReachesOnlyBreaker) {
  const Fighter bars = put(blackBars, RED, {10, 0, 7}), other = put(tobinId, BLUE, {6, 0, 7});
  const auto boost = [](const Fighter& unit) { return unit->buffHandler->getBuffValue(BUFF_RATE_ATK); };
  // The hero may have an attack bonus already, so the gain of 15 is measured from here.
  const float before = boost(hero), beside = boost(other);
  kill(bars, hero);
  EXPECT_EQ(std::pair(boost(hero), boost(other)), std::pair(before + 15, beside));
}

TEST_F(UnitDeathTest, BarrelExplosionSparesMovingParty) {
  const Fighter barrel = put(barrelId, RED, {10, 0, 7}), left = put(barrelId, RED, {8, 0, 9});
  kill(barrel, hero);
  EXPECT_TRUE(playUntil([&] { return !barrel; }, 2));
  EXPECT_EQ(hero->status->dmgStat->skillGetDamage, 160);

  // While the party moves to the next section an explosion must not hurt it. The total stays at
  // the 160 from the first barrel, though the second stands 2 away.
  controller().isPlayingSection = true;
  left->playObjectDeath(nullptr);
  EXPECT_TRUE(playUntil([&] { return !left; }, 2));
  EXPECT_EQ(hero->status->dmgStat->skillGetDamage, 160);
}

TEST_F(UnitDeathTest, DeathBlastCanKillKiller) {
  // Units may share a script row, so the test changes a copy and hands it to this monster alone.
  // The battle numbers are then set up again from it.
  StageUnitScript row = *monster->script;
  row.death_damage = 1'000'000;
  // The hero stands 4 away, inside this range.
  row.death_damage_range = 5;
  monster->aihandler->unit = monster->herodata->UNIT_SCRIPT = std::make_shared<StageUnitScript>(row);
  monster->battleData->Init();
  give(monster, BUFF_DEATH_DAMAGE, 0);
  kill(monster, hero);
  EXPECT_EQ(std::pair(hero->GetNowState(), monster->GetNowState()), std::pair(DEATH, DEATH));
  // Each has killed the other, so the blast counts for the monster although it is already dead.
  EXPECT_EQ(std::pair(hero->status->dmgStat->killCount, monster->status->dmgStat->killCount), std::pair(1, 1));
  EXPECT_TRUE(playUntil([&] { return !monster && !hero->object().active(); }, 10));
}

TEST_F(UnitDeathTest, DespairKillsLowUnitsAndFrightensOthers) {
  // With a chance of 0 nothing may happen. At 100 the monster dies at once, while the hero is too
  // strong for that and only runs in fear.
  monster->PlayLowUnitDeath(hero->object(), 0);
  EXPECT_EQ(lost(monster), 0);
  hero->PlayLowUnitDeath(monster->object(), 100);
  monster->PlayLowUnitDeath(hero->object(), 100);
  EXPECT_EQ(std::pair(hero->GetNowState(), monster->GetNowState()), std::pair(FEARRUN, DEATH));
}

TEST_F(UnitDeathTest, ChanceKnockdownAffectsOnlyLowUnits) {
  // The same certain call goes to both units; it has to pass over the hero.
  for (const Fighter& unit : {hero, monster}) unit->PlayLowUnitKnockDown(unit->object(), 100, 1);
  EXPECT_FALSE(hero->isKnocked());
  EXPECT_TRUE(monster->isKnocked());
}

TEST_F(UnitDeathTest, TurnOffDeathHidesUnitLater) {
  controller().start(controller().TurnOffDeath(monster->object(), 1));
  app->runFor(0.8f);
  EXPECT_TRUE(monster->object().active());
  app->runFor(0.3f);
  EXPECT_FALSE(monster->object().active());
}

TEST_F(UnitDeathTest, FenceFallsAfterItsTime) {
  const Fighter fence = put(supplyBox, RED, {20, 0, 2});
  StageUnitScript row = *fence->script;
  row.bomb_timer = 2;
  fence->script = std::make_shared<StageUnitScript>(row);
  fence->StartFenceDeath();
  app->runFor(1.9f);
  // A second call during the countdown must not start it again. The fence falls 2 s after the
  // first call, not at 3.9 s.
  fence->StartFenceDeath();
  EXPECT_EQ(lost(fence), 0);
  app->runFor(0.2f);
  EXPECT_FALSE(fence);
}

TEST_F(BattleTest, CompanionDeathLosesBattle) {
  startStage(2, 1);
  const auto companion = place(UnitActionTest::blotId, BLUE, {4, 0, 4}, NO_AI)->get<StageAnimationHandler>();
  StageUnitScript row = *companion->script;
  // Turns an ordinary unit on the blue side into a companion, whose death ends the battle; the
  // check below makes sure that it was not over before.
  row.kind = Unit::KIND::NPC;
  companion->script = std::make_shared<StageUnitScript>(row);
  ASSERT_FALSE(controller().isOver);
  UnitActionTest::kill(companion, companion);
  EXPECT_TRUE(controller().isOver);
  EXPECT_TRUE(playUntil([&] { return !companion; }, 10));
  EXPECT_EQ(log.all(), "");
}

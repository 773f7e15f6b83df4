/*
 * Checks where units end up and which state they are in after walking, being thrown, charging,
 * pulling, teleporting, summoning or changing size. The shared hero starts at x = 8 and the
 * monster at x = 12, both at z = 7, so many expected positions follow by adding a distance.
 * Several tests interrupt one movement with another, such as a knockback during an escape, and
 * require that the first leaves nothing behind. The final check is then often that the unit stands
 * still.
 */
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/command_parameters.h"
#include "battle/commands/movement_commands.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/units/actor_state_skill.h"
#include "core/base/mathfx.h"
#include "data/tables/buff_kind.h"
#include "engine/physics/body.h"
#include "unit_action_test.h"

using namespace engine;
using enum ActorState;
using enum Unit::BUFF_KIND;

namespace {

struct UnitMovementTest : UnitActionTest {
  // Lets half a second of game time pass, so buffs and timers go on running during the check. It
  // catches a unit that still has a push, a run or a walk left over.
  void expectAtRest(const Fighter& unit) {
    const Vec3 before = placeOf(unit);
    app->runFor(0.5f);
    EXPECT_LT(distance(placeOf(unit), before), 0.001f);
  }
};

}  // namespace

TEST_F(UnitMovementTest, FastWalkIsDampedAndContinuesAfterHit) {
  for (const auto& [speed, pace] : {std::pair(2.f, 1.5f), {1.2f, 1.f}, {0.6f, 0.6f}}) {
    hero->playMove(speed);
    EXPECT_FLOAT_EQ(hero->aniMove->speed, pace);
  }
  // The walk isn't broken off by the flinch: both clips are enabled together, and the unit is back
  // in MOVE afterwards.
  hit(hero, monster, 1);
  EXPECT_TRUE(hero->aniMove->enabled && hero->aniDamage->enabled);
  EXPECT_TRUE(reaches(hero, MOVE, 1));
}

TEST_F(UnitMovementTest, EntranceFitsGivenTime) {
  const Vec3 size = hero->object().localScale();
  const float length = hero->aniCome->length();
  // 0 asks for the clip's own length. A longer time slows the clip: twice the length plays at
  // speed 0.5.
  EXPECT_EQ(hero->playComeScale(0), length);
  EXPECT_EQ(hero->playComeScale(2 * length), 2 * length);
  EXPECT_FLOAT_EQ(hero->aniCome->speed, 0.5f);
  EXPECT_EQ(hero->object().localScale(), Vec3(0));
  hero->SetIdleStateInEvent();
  // The entrance starts at scale 0. If the unit is hidden on the way, its full size has to come
  // back, or it would stay invisible later.
  hero->object().setActive(false);
  app->frame();
  EXPECT_EQ(hero->object().localScale(), size);
  EXPECT_EQ(hero->GetNowState(), COME);
  EXPECT_EQ(monster->playCome(1), 0);  // it has no such clip
}

TEST_F(UnitMovementTest, FlinchBeforeStartEnds) {
  hero->SetState(SKILL_CHAIN, ActorStateSKILL_CHAIN::Parameters{placeOf(hero), GameObject(monster->object())});
  hero->SetState(INIT);
  ASSERT_EQ(hero->GetNowState(), INIT);
  // The hit falls in the INIT state, which follows the chain. The flinch must still lead on to the
  // battle idle and not leave the unit stuck.
  hit(hero, monster, 1);
  EXPECT_TRUE(reaches(hero, IDLE_BATTLE, 1));
}

TEST_F(UnitMovementTest, DistanceIsMeasuredBetweenBodies) {
  // The centres are 4 apart, and half of each body is taken off, so the result is the gap between
  // the bodies.
  EXPECT_NEAR(hero->GetDistance(*monster), 4 - hero->colliderZSize / 2 - monster->colliderXSize / 2, 0.001f);
  // Now the bodies overlap: the gap is 0 and not negative, and the hero's own forward serves as
  // the direction.
  monster->object().setPosition({8, 0, 7.5f});
  EXPECT_EQ(hero->GetDistance(*monster), 0);
  EXPECT_TRUE(nearlyEqual(hero->GetDirectionVector(monster->object()), hero->object().forward()));
}

TEST_F(UnitMovementTest, StunStopsAttackAndParty) {
  hero->playSKill0(monster->object());
  EXPECT_FALSE(hero->IsSectionMoveable());
  give(hero, BUFF_STUN, 0, 1);
  // A stunned unit must not start walking, and it holds back the whole party until the stun of 1 s
  // is over.
  hero->playMove(1);
  EXPECT_EQ(hero->GetNowState(), IDLE);
  EXPECT_FALSE(hero->IsSectionMoveable());
  EXPECT_TRUE(factory().HeroManager->checkHeroDebuffMove(0));
  app->runFor(1.3f);
  EXPECT_FALSE(factory().HeroManager->checkHeroDebuffMove(0));
  EXPECT_TRUE(hero->IsSectionMoveable());

  give(hero, BUFF_STUN, 0);
  // The stun has no short end this time, but a dead hero must not keep the party waiting.
  kill(hero, monster);
  EXPECT_TRUE(hero->IsSectionMoveable());
}

TEST_F(UnitMovementTest, FearRunContinuesWithoutAttacker) {
  give(hero, BUFF_FEAR, 0, 6, monster);
  // The unit it fears is removed during the 6 s, so the run has to go on in the same direction
  // without it and still end on time.
  kill(monster, hero);
  ASSERT_TRUE(playUntil([&] { return !monster; }, 10));
  const float x = placeOf(hero).x;
  EXPECT_LT(x, 8);
  ASSERT_TRUE(reaches(hero, IDLE_BATTLE));
  EXPECT_LT(placeOf(hero).x, x);
  expectAtRest(hero);
}

TEST_F(UnitMovementTest, FearRunResumesAfterKnockdown) {
  give(hero, BUFF_FEAR, 0, 20, monster);
  hero->SendKnockDown(monster->object(), 0);
  EXPECT_TRUE(reaches(hero, FEARRUN));
  // playIdle ends the run even though the fear lasts for 20 s.
  hero->playIdle();
  expectAtRest(hero);

  hero->SetState(CHAINKNOCKDOWN);
  app->frame();
  // This flag lets a unit lying in CHAINKNOCKDOWN get up, and the fear that is still running takes
  // over again.
  hero->IsPlayKnockDownInChainSkillEnd = true;
  EXPECT_TRUE(reaches(hero, FEARRUN)) << "also after a chain attack";
}

TEST_F(UnitMovementTest, StunnedFleeingUnitStandsStill) {
  give(hero, BUFF_FEAR, 0, 20, monster);
  EXPECT_TRUE(hero->aniMove->enabled);
  give(hero, BUFF_STUN, 0, 1);
  app->frame();
  // The state stays FEARRUN during the stun and only the clips change, so the run can go on by
  // itself when the stun ends.
  EXPECT_EQ(std::pair(hero->GetNowState(), hero->aniMove->enabled), std::pair(FEARRUN, false));
  EXPECT_TRUE(hero->aniIdle->enabled);
  EXPECT_TRUE(playUntil([&] { return hero->aniMove->enabled; }, 2));
}

TEST_F(UnitMovementTest, EscapeNeedsRangedUnitAndThreeAttacks) {
  const Fighter archer = put(tobinId, BLUE, {10, 0, 7});
  archer->aihandler->target = hero->aihandler->target = monster->object();
  for (int attack = 0; attack < 3; ++attack) {
    // The state is checked before each attack, so the escape cannot come before the third one.
    EXPECT_EQ(archer->GetNowState(), IDLE);
    archer->endAttack();
    hero->endAttack();
  }
  // The hero made the same three attacks on the same target and stays where he is, since only
  // ranged units draw back.
  EXPECT_EQ(std::pair(archer->GetNowState(), hero->GetNowState()), std::pair(ESCAPE, IDLE));
  ASSERT_TRUE(reaches(archer, IDLE_BATTLE, 3.1f));
  // The archer starts 2 away from the monster, backs off to its attack range and turns to face the
  // monster again. Its count starts afresh.
  EXPECT_NEAR(distance(placeOf(archer), placeOf(monster)), archer->script->GetAttackRange(), 0.1f);
  EXPECT_GT(archer->object().forward().x, 0.99f);
  EXPECT_EQ(archer->attackCount, 0);
  expectAtRest(archer);
}

TEST_F(UnitMovementTest, KnockbackInterruptsEscape) {
  const Fighter archer = put(tobinId, BLUE, {12, 0, 7});
  monster->object().setPosition({13, 0, 7});
  archer->aihandler->target = monster->object();
  // Skips the three attacks and starts the escape directly.
  archer->attackCount = 3;
  archer->SetState(ESCAPE);
  app->runFor(0.2f);
  const float x = placeOf(archer).x;
  archer->SendKnockBack(monster->object(), 3);
  ASSERT_TRUE(reaches(archer, IDLE_BATTLE, 0.3f));
  // The knockback carries it its full 3 from the point where it was hit, and the escape must not
  // go on afterwards.
  EXPECT_NEAR(placeOf(archer).x, x - 3, 0.5f);
  expectAtRest(archer);
}

TEST_F(UnitMovementTest, KnockbackIsLimitedByWalls) {
  // A distance of 0 doesn't mean no push: the monster goes from 12 to about 15.5, and its state
  // stays IDLE.
  monster->SendKnockBack(hero->object(), 0);
  EXPECT_EQ(monster->GetNowState(), IDLE);
  app->runFor(0.5f);
  EXPECT_NEAR(placeOf(monster).x, 15.5f, 0.5f);

  // Far more than the field allows, so the wall decides where the monster stops. Another push from
  // there must not move it.
  monster->SendKnockBack(hero->object(), 100);
  app->runFor(3);
  const float atWall = placeOf(monster).x;
  EXPECT_LT(atWall, hub().ActiveWall->bounds().max().x);
  monster->SendKnockBack(hero->object(), 0);
  expectAtRest(monster);

  const float room = monster->aihandler->checkCollision(axis::right, 2);
  EXPECT_LT(room, 0.5f) << "also for one who faces the field";
  // The step is smaller than what a single frame may cover, so the movement has to be cut to the
  // distance that is left.
  Command::send(monster->object(), commands::Push{.direction = axis::right, .distance = 0.05f});
  app->runFor(0.2f);
  EXPECT_LT(placeOf(monster).x, atWall + 0.06f) << "however far a frame would carry it";
}

TEST_F(UnitMovementTest, KnockbackEndsBeforeWalkResumes) {
  hero->object().setPosition({2, 0, 7});
  const Fighter second = put(marenId, BLUE, {2, 0, 9});
  const Fighter walker = place(blotId, RED, {12, 0, 7})->get<StageAnimationHandler>();
  ASSERT_TRUE(reaches(walker, MOVE, 1));
  // The walker is thrown twice, once with a new target given on the way and once without. In both
  // cases the push has to finish its 3 before the walk goes on.
  for (const bool turnsToAnother : {true, false}) {
    const float x = placeOf(walker).x;
    walker->SendKnockBack(hero->object(), 3);
    app->runFor(0.1f);
    const bool isForHero = walker->aihandler->target == GameObject(hero->object());
    if (turnsToAnother) walker->aihandler->setTarget((isForHero ? second : hero)->object());
    ASSERT_TRUE(playUntil([&] { return !walker->isPushing; }, 0.3f));
    const float landed = placeOf(walker).x;
    EXPECT_NEAR(landed, x + 3, 0.5f);
    app->runFor(0.2f);
    // After landing it has to walk back towards its target, which lies at a smaller x.
    EXPECT_LT(placeOf(walker).x, landed - 0.1f);
  }

  walker->SendKnockBack(hero->object(), 3);
  // Hiding ends the push at once, without waiting for a frame.
  walker->object().setActive(false);
  walker->object().setActive(true);
  EXPECT_FALSE(walker->isPushing) << "nothing throws one who has left the field";
}

TEST_F(UnitMovementTest, KnockbackIgnoresHoldChanges) {
  const Fighter sleeper = put(blotId, RED, {12, 0, 5}), coward = put(blotId, RED, {12, 0, 9});
  // The hero stands on the same line as his target each time, so the push goes along x only.
  hero->object().setPosition({8, 0, 5});
  give(sleeper, BUFF_SLEEP, 0);
  give(coward, BUFF_FEAR, 0, 5, hero);
  give(coward, BUFF_STUN, 0, 5, hero);
  app->frames(2);
  const float x = placeOf(sleeper).x;
  sleeper->SendKnockDown(hero->object(), 3);
  app->frames(2);
  // The hit wakes the sleeper in the middle of its slide. Losing the sleep must not stop it, and
  // more than 2.8 of the 3 have to be covered.
  hit(sleeper, hero, 1);
  app->runFor(0.5f);
  EXPECT_GT(placeOf(sleeper).x, x + 2.8f) << "it woke on the way";

  hero->object().setPosition({8, 0, 9});
  const float from = placeOf(coward).x;
  // Fear would make the unit run and stun holds it; the push has to carry it in spite of both.
  coward->SendKnockBack(hero->object(), 3);
  app->runFor(0.3f);
  EXPECT_GT(placeOf(coward).x, from + 2.5f);
}

TEST_F(UnitMovementTest, KnockedDownUnitIsOpenToChainAttack) {
  const ChainAttackManager::Targets& open = hub().chainAttackManager->redTargets;
  // Lengthens the time on the ground, so that the unit is still lying at the check after 3.2 s.
  give(hero, BUFF_KNOCK_DOWN_TIME, 3);
  hero->SendKnockDown(monster->object(), 5);
  // A falling unit is not open yet. It enters the list once it lies and leaves it when it gets up.
  EXPECT_TRUE(open.empty());
  app->runFor(3.2f);
  // Thrown back by 5, from 8 to 3.
  EXPECT_NEAR(placeOf(hero).x, 3, 0.6f);
  EXPECT_EQ(open.size(), 1u);
  EXPECT_TRUE(hero->aniDown->enabled);
  EXPECT_NEAR(hero->aniDown->time, hero->GetDownEventTime("DownLoopFrameEnd"), 1);
  EXPECT_TRUE(reaches(hero, IDLE_BATTLE, 3));
  EXPECT_TRUE(open.empty());

  monster->SendKnockDown(hero->object(), 5);
  // Going idle has to cancel the slide that has just begun.
  monster->playIdle();
  expectAtRest(monster);
}

TEST_F(UnitMovementTest, NobodyRisesToFallAgain) {
  // Holds the tilt of the last frame, which must not be exceeded by more than 0.1. Upright is
  // about 0 and lying is below -80, so a rise shows as a larger value.
  float lowest = 0;
  const auto expectNoRise = [&](const Fighter& unit, int frames) {
    for (int i = 0; i < frames; ++i) {
      app->frame();
      const float tilt = unit->anim->pose().tilt;
      EXPECT_LT(tilt, lowest + 0.1f);
      EXPECT_GT(unit->anim->pose().offset.y, -0.01f) << "the feet stay above the ground";
      lowest = tilt;
    }
  };
  monster->SendKnockDown(hero->object(), 0.05f);  // a wall can make the slide so short
  expectNoRise(monster, 20);
  EXPECT_LT(lowest, -80);
  // The unit is already lying here, so a new knockdown, with or without a slide, must not stand it
  // up first.
  for (const float dist : {0.f, 3.f}) {
    monster->SendKnockDown(hero->object(), dist);
    expectNoRise(monster, 20);
  }
  ASSERT_TRUE(playUntil([&] { return monster->anim->pose().tilt > -50; }, 3));  // it gets up
  // It is caught half risen, so the limit starts from its present tilt and it has to go down from
  // there.
  lowest = monster->anim->pose().tilt;
  monster->SendKnockDown(hero->object(), 0);
  expectNoRise(monster, 2);
  kill(monster, hero);
  app->runFor(0.6f);
  EXPECT_LT(monster->anim->pose().tilt, -80) << "it was killed while it fell";
}

TEST_F(UnitMovementTest, ChainAttackTargetWaitsForResult) {
  hub().gameTimeManager->SetTimeType(GameTimeManager::CHAIN_ATTACK, true);
  monster->SetState(CHAINKNOCKDOWN);
  // A target of a chain attack stays down however long the result takes; the flag below is what
  // releases it.
  EXPECT_FALSE(reaches(monster, IDLE_BATTLE, 6));
  monster->IsPlayKnockDownInChainSkillEnd = true;
  hub().gameTimeManager->SetTimeType(GameTimeManager::PAUSE, true);
  EXPECT_TRUE(reaches(monster, IDLE_BATTLE, 4));
  // Getting up is started while the game time is paused, and the clip speed must not become
  // infinite or undefined through that.
  EXPECT_TRUE(std::isfinite(monster->aniDown->speed));
}

TEST_F(UnitMovementTest, ChargeHurtsEnemiesOnceAndBreaksObjects) {
  const Fighter companion = put(tobinId, BLUE, {15, 0, 7.3f}), box = put(supplyBox, RED, {18, 0, 7});
  // The monster stands 0.3 to one side of the path and the companion 0.3 to the other, so each
  // should be pushed out to its own side.
  monster->object().setPosition({12, 0, 6.7f});
  hero->chargeAttack(12);
  ASSERT_TRUE(playUntil([&] { return !hero->isCharging; }, 1));
  // The charge covers 12, from 8 to 20, past the box at 18, which breaks and doesn't stop it.
  EXPECT_NEAR(placeOf(hero).x, 20, 1);
  EXPECT_GT(lost(monster), 0);
  // The upper limit would be passed if the monster were hurt again and again while the hero runs
  // through it.
  EXPECT_LT(lost(monster), 400);
  EXPECT_EQ(lost(companion), 0);
  EXPECT_LT(placeOf(monster).z, 6.5f);
  EXPECT_GT(placeOf(companion).z, 7.5f);
  EXPECT_FALSE(box);
  expectAtRest(hero);
}

TEST_F(UnitMovementTest, ChargeToTargetHurtsOnlyIfItRams) {
  hero->aihandler->target = monster->object();
  // This kind of charge only closes the gap; the target is reached but not hurt.
  hero->chargeNoKnockBackAttack();
  app->runFor(0.5f);
  EXPECT_LT(hero->GetDistance(*monster), 0.3f);
  EXPECT_EQ(lost(monster), 0);

  // Places the bodies 0.2 apart: half of each body plus the gap, measured between the centres.
  hero->object().setPosition(placeOf(monster) -
                             Vec3(monster->colliderXSize / 2 + hero->colliderZSize / 2 + 0.2f, 0, 0));
  hero->CollisionAttack();
  app->runFor(0.5f);
  EXPECT_GT(lost(monster), 0);

  // Further off than the monster, so this charge has to choose it.
  const Fighter farthest = put(blotId, RED, {18, 0, 12});
  hero->chargeAttackFarEnemy();
  app->runFor(0.5f);
  EXPECT_GT(lost(farthest), 0);
}

TEST_F(UnitMovementTest, KnockdownStopsChargeButNotPull) {
  // Moves the monster out of the path, so that only the knockdown can stop the charge.
  monster->object().setPosition({12, 0, 12});
  hero->chargeAttack(12);
  app->runFor(0.1f);
  const float x = placeOf(hero).x;
  hero->SendKnockDown(monster->object(), 0);
  app->runFor(0.3f);
  EXPECT_NEAR(placeOf(hero).x, x, 1);
  EXPECT_FALSE(hero->isCharging);

  hero->pulling(monster->object());
  // A knocked down unit is still dragged along and has to arrive within 1 of the hero.
  monster->SendKnockDown(hero->object(), 0);
  app->runFor(0.5f);
  EXPECT_LT(distance(placeOf(monster), placeOf(hero)), 1);
}

TEST_F(UnitMovementTest, ChargeEndsWhenReflectionKills) {
  const Fighter twin = put(blotId, RED, {12, 0, 7.5f});
  monster->object().setPosition({12, 0, 6.5f});
  twin->object().setPosition({12, 0, 7.5f});
  // The reflection is far more than the hero has, so his first contact kills him.
  give(monster, BUFF_REVERSE_DAMAGE, 10000);
  give(twin, BUFF_REVERSE_DAMAGE, 10000);
  hero->chargeAttack(12);
  ASSERT_TRUE(reaches(hero, DEATH, 1));
  // True if exactly one of them was hurt: both stand equally near the path, and the charge must
  // end with the first.
  EXPECT_NE(lost(monster) > 0, lost(twin) > 0);
  expectAtRest(hero);
}

TEST_F(UnitMovementTest, PullMovesHeldUnitsUnlessResistant) {
  const Fighter rooted = put(blotId, RED, {16, 0, 10});
  give(monster, BUFF_STUN, 0);
  give(rooted, BUFF_PULLING_RESIST, 100);
  // The empty entry has to be skipped, and the unit after it is still dealt with.
  hero->pulling(Units{monster->object(), nullptr, rooted->object()});
  app->runFor(0.5f);
  EXPECT_LT(distance(placeOf(monster), placeOf(hero)), 1);
  // With a resistance of 100 the place must be exactly the same, not just close.
  EXPECT_EQ(placeOf(rooted), Vec3(16, 0, 10));
  EXPECT_EQ(lost(hero), 0);
}

TEST_F(UnitMovementTest, TeleportKeepsDistanceAndSeed) {
  const std::int64_t seed = Mathfx::seed;
  // Fractions are dropped: 0.9 gives no movement at all, and 2.7 gives 2.
  hero->teleport(0.9f);
  EXPECT_NEAR(distance(placeOf(hero), {8, 0, 7}), 0, 0.1f);
  hero->teleport(2.7f);
  EXPECT_NEAR(distance(placeOf(hero), {8, 0, 7}), 2, 0.1f);
  // Choosing the place must not use up the seeded random draws that other results depend on.
  EXPECT_EQ(Mathfx::seed, seed);
}

TEST_F(UnitMovementTest, SummonsStandApartAndCountForOwner) {
  Mathfx::setSeed(-1'000'000);  // all draws are negative
  const Units summons = hero->playSummon(blotId, 2, Unit::BUFF_POSITION::ATTACKER_RANDOM, hero->object());
  ASSERT_EQ(summons.size(), 2u);
  // With the same kind of draw each time the summons could land on one spot, yet they have to
  // stand at least 1 apart and within 4 of the owner.
  EXPECT_GE(distance(summons[0]->position(), summons[1]->position()), 1);
  EXPECT_LE(distance(summons[1]->position(), placeOf(hero)), 4.01f);

  const Fighter summon = summons[0]->get<StageAnimationHandler>();
  hit(monster, summon, 40);
  // Damage dealt by a summon is credited to the one who called it.
  EXPECT_EQ(hero->status->dmgStat->skillGiveDamage, 40);
  // Even with a revival buff a summon stays dead and is removed.
  give(summon, BUFF_REVIVAL, 50, 100, {}, 1);
  kill(summon, monster);
  EXPECT_TRUE(playUntil([&] { return !summon; }, 5));
}

TEST_F(UnitMovementTest, SummonsHoldUnitUntilAllReleased) {
  const int usual = monster->rigid->frozen;
  monster->playSummon(blotId, 3, Unit::BUFF_POSITION::TARGET, hero->object());
  // Three summons hold the unit, so after two are released one still does and the body stays
  // frozen.
  monster->releaseSummonHolds(2);
  EXPECT_TRUE(monster->isDebuffMove());
  EXPECT_EQ(monster->rigid->frozen, Body::Everything);
  // Releases more than are left: the count stops at 0 instead of -1, and the body gets its former
  // constraints back.
  monster->releaseSummonHolds(2);
  EXPECT_EQ(monster->isCantMove, 0);
  EXPECT_FALSE(monster->isDebuffMove());
  EXPECT_EQ(monster->rigid->frozen, usual);
}

TEST_F(UnitMovementTest, BodyChangeIsLimitedAndReverts) {
  const float width = monster->colliderXSize;
  // A change of 3 would give a scale of 4 and is limited to 2.5; a change of -0.9 would give 0.1
  // and is raised to 0.3.
  give(monster, BUFF_BODY_CHANGE, 3, 2);
  give(hero, BUFF_BODY_CHANGE, -0.9f, 2);
  app->runFor(0.25f);
  // Halfway between 1 and 2.5, so the growth is gradual and takes about half a second.
  EXPECT_NEAR(monster->object().localScale().x, 1.75f, 0.2f);
  app->runFor(0.35f);
  EXPECT_NEAR(monster->colliderXSize, 2.5f * width, 0.001f);
  EXPECT_EQ(hero->object().localScale(), Vec3(0.3f));
  app->runFor(2.5f);
  EXPECT_EQ(monster->object().localScale(), Vec3(1));
}

TEST_F(UnitMovementTest, BodyChangeRevertsWhileHidden) {
  const Vec3 size = hero->object().localScale();
  give(hero, BUFF_BODY_CHANGE, 1, 1);
  app->runFor(1.3f);
  // Makes sure that the unit is still enlarged when it is hidden, so the change back has to be
  // completed out of sight.
  ASSERT_GT(hero->object().localScale().x, size.x);
  hero->object().setActive(false);
  app->runFor(1);
  hero->object().setActive(true);
  // The entrance scales the unit as well. It has to end at the original size, not at one taken
  // while the body was still changed.
  hero->playComeScale(0);
  app->runFor(1);
  EXPECT_EQ(hero->object().localScale(), size);
}

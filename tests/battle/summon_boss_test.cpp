/*
 * Raid bosses are fought here as one core unit plus parts that are units of their own. The fixture
 * stores the raid record, creates the boss from it and waits until its AI runs. After that a test
 * either lets the AI play and compares the states it passes through, or pauses the AI and sends
 * hits and commands by hand. Table rows, pattern lists and prefabs are shared data, so the tests
 * change them before the boss is created. The checks cover how damage, buffs and death pass
 * between core and parts, and how a pattern list becomes actions.
 */
#include "battle/boss/summon_ai.h"
#include "battle/boss/super_monster_animation_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/commands/movement_commands.h"
#include "battle/loading/map_json_manager.h"
#include "battle/loading/placement_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "data/player/user_record.h"
#include "data/tables/buff_kind.h"
#include "engine/scene/clock.h"
#include "fight_test.h"
#include "rules/raid_bosses.h"

using namespace engine;

namespace {

constexpr int chaser = raidBoss::overdue, statue = raidBoss::mildew, manual = raidBoss::bookworm;

// The two fields are empty until summon has run, so body, nextDeeds and anything that uses the
// boss must come after it. The parts are a copy of the controller's list taken at the summon, so a
// destroyed part can still be looked up by its index.
struct SummonBossTest : FightTest {
  // Lets the boss enter as in a raid, with the hit points that earlier battles have left. It faces -x.
  void summon(int id, Vec3 position, const std::string& storedHp = "") {
    UserRecord::Instance()->SummonID = id;
    // The string holds the core's hit points first and then those of the parts in order. With
    // "100000,120,0,500" the core has 100000 and the first part 120, while the second part enters
    // dead and inactive.
    UserRecord::Instance()->SummonHP = storedHp;
    setMode(GameMaster::WARISLAND_SUMMON);
    const PlacementUnitData record{.ID = id, .S = 1, .PX = position.x, .PZ = position.z, .RY = 270};
    boss = hub().placementmanager->InitMobObject(record, 0, nullptr);
    ASSERT_TRUE(boss) << log.all();
    parts = body().subParts;
    app->frames(2);
    StageAIHandler::MoveMobs();
    ASSERT_TRUE(playUntil([&] { return ai(boss).isStart(); }, 5));
  }
  static void setPatterns(int id, std::vector<SummonScript::PATTERN> patterns) {
    // The cast writes into the script entry that GET hands out, not into a copy. The tests do this
    // before summon, so the boss finds the new list when it starts.
    const_cast<SummonScript&>(*SummonScript::GET(id)).patterns = std::move(patterns);
  }
  // Returns the boss's next actions, without pauses.
  std::vector<ActorState> nextDeeds(std::size_t count) {
    std::vector<ActorState> deeds;
    ActorState last = ActorState::IDLE;
    playUntil(
        [&] {
          if (std::exchange(last, state(boss)) != last && !isOneOf(last, ActorState::IDLE, ActorState::IDLE_BATTLE))
            deeds.push_back(last);
          return deeds.size() == count;
        },
        40);
    // If 40 seconds pass first, the list is shorter than asked for, and the caller's comparison
    // fails instead of waiting for ever.
    return deeds;
  }
  static void smash(const GameObject& unit, const GameObject& attacker) {
    // The damage equals what the unit has left, so the hit takes it exactly to zero.
    StageAnimationHandler::sendCommandDoDamageEvent(unit, {.attacker = attacker, .damage = status(unit).curHp});
  }
  SuperMonsterController& body() const { return *boss->get<SuperMonsterController>(); }

  GameObject boss;
  Units parts;
};

}  // namespace

TEST_F(SummonBossTest, HeroesDestroyPartsAndKillBoss) {
  for (const int id : {marenId, tobinId, odaId, thessaId}) place(id, BLUE, {5, 0, 3 + 1.5f * float(id)}, WITH_AI, 40);
  // The three ids after the boss's get 1500 hit points each against 60000 for the boss itself, so
  // that something can break long before the boss falls. The rows are changed before the summon
  // that uses them.
  row(chaser + 1).hero_hp = row(chaser + 2).hero_hp = row(chaser + 3).hero_hp = 1500;
  row(chaser).hero_hp = 60000;
  summon(chaser, {14, 0, 7});
  app->runFor(1.5f);
  picture("boss_whole");
  // The wait ends with the first part that goes inactive, not when all are gone. The boss must
  // still be alive at that moment.
  ASSERT_TRUE(
      playUntil([&] { return !std::ranges::all_of(parts, [](const GameObject& p) { return p->active(); }); }, 60));
  picture("boss_torn");
  EXPECT_FALSE(status(boss).isDie());

  ASSERT_TRUE(playUntil([&] { return status(boss).isDie(); }, 120));
  // The sum is checked because the fight doesn't settle whether the boss does its damage with
  // skills or with common attacks.
  EXPECT_GT(status(boss).dmgStat->skillGiveDamage + status(boss).dmgStat->commonGiveDamage, 0);
  // No part may outlive the core, whether or not the heroes destroyed it before.
  for (const GameObject& part : parts) EXPECT_TRUE(status(part).isDie());
  EXPECT_TRUE(playUntil([] { return hub().unitController->redTeam.empty(); }, 60));
}

// The two calls swap the same pair of directions, and only the sign is fixed: from +z to +x is
// positive, the way back is negative.
TEST(SuperMonsterAnimationHandler, AngleDirDistinguishesSides) {
  EXPECT_GT(SuperMonsterAnimationHandler::AngleDir({0, 0, 1}, {1, 0, 0}), 0);
  EXPECT_LT(SuperMonsterAnimationHandler::AngleDir({1, 0, 0}, {0, 0, 1}), 0);
}

// The boss's AI can start seconds after the first hits.
TEST_F(SummonBossTest, DamageBeforeAIStartIsKept) {
  const GameObject maren = dummy({4, 0, 7}, BLUE, marenId);
  summon(chaser, {14, 0, 7}, "100000,120,0,500");
  StageAnimationHandler::sendCommandDoDamageEvent(boss, {.attacker = maren, .damage = 30000});
  // Running Init by hand stands for the late start. It must not load the stored 100000 again, so
  // 100000 - 30000 = 70000 has to remain.
  body().Init(chaser);
  EXPECT_EQ(status(boss).curHp, 70000);
}

TEST_F(SummonBossTest, DestroyedPartDamagesCoreOnce) {
  const GameObject maren = dummy({4, 0, 7}, BLUE, marenId);
  row(marenId).skills[6] = {};
  summon(chaser, {14, 0, 7}, "100000,120,0,500");
  // With the AI paused, the boss does nothing of its own that could disturb the numbers below.
  ai(boss).isPause = true;
  // The part that enters dead costs the core nothing: its hit points are still the stored 100000.
  EXPECT_EQ(status(boss).curHp, 100000);
  EXPECT_EQ(status(parts[0]).curHp, 120);
  EXPECT_TRUE(status(parts[1]).isDie());
  EXPECT_FALSE(parts[1]->active());
  EXPECT_EQ(hero(boss).AdditionalSkillIndex, 1);

  Units targets;
  hub().unitController->GetRedTeamTarget(maren, true, false, targets);
  // The dead second part is no target, and the living parts come before the core. The comparison
  // includes this order.
  EXPECT_EQ(targets, (Units{parts[0], parts[2], boss}));

  const Vec3 place = parts[0]->position();
  // Parts belong to the body, so neither push may move one, not even slightly.
  actions(parts[0]).SendKnockBack(maren, 3);
  actions(parts[0]).SendKnockDown(maren, 3);
  // The buff goes to one part only, yet the loop below expects its 15 on the core and on the other
  // living part too.
  ai(parts[2]).buffHandler->addActiveBuff(121, maren);
  app->runFor(0.5f);
  EXPECT_EQ(parts[0]->position(), place);
  for (const GameObject& each : {boss, parts[0], parts[2]})
    EXPECT_EQ(ai(each).buffHandler->getBuffValue(Unit::BUFF_KIND::BUFF_RATE_ATK), 15);

  smash(parts[2], maren);
  // Losing the part costs the core 30000, far more than the part's own 500 hit points. If the loss
  // were counted twice, 40000 would be left.
  EXPECT_EQ(status(boss).curHp, 70000);
  EXPECT_FALSE(parts[2]->active());
  EXPECT_EQ(hero(boss).AdditionalSkillIndex, 1) << "the skill that it went over to";
  // Whatever the destruction does to the speed of the clock has to be over within five seconds.
  EXPECT_TRUE(playUntil([] { return gameClock().timeScale == 1; }, 5));
}

TEST_F(SummonBossTest, SpecialPartIsHitOnlyDuringItsSkill) {
  const GameObject maren = dummy({11, 0, 7}, BLUE, marenId);
  // These settings go into the prefab, so they must be made before the summon. The check below
  // finds the 90, first of the three angles, under skill number 3.
  SuperMonsterController& model =
      *ObjectPool::Instance()->loadingprefabs->getPrefab("summon_overdue")->get<SuperMonsterController>();
  model.SetSpecialPart({true, false, false});
  model.InitPartsRotationY({90, 0, 0});
  summon(chaser, {14, 0, 7});
  ai(boss).isPause = true;
  EXPECT_EQ(boss->get<SuperMonsterController>()->GetSkillPartRotationY(3), 90);
  const auto isOpen = [&] { return hub().unitController->FindBattleUnit(parts[0])->IsTargetOK(maren, 0, false); };
  // The pause keeps new actions from starting, but one that is already playing must end first, or
  // the part could still be open.
  ASSERT_TRUE(playUntil([&] { return !actions(boss).CheckPlayingAttackAndSkill(); }, 5));
  EXPECT_FALSE(isOpen());

  actions(boss).playSelectSKill();
  EXPECT_TRUE(isOpen());
  const int core = status(boss).curHp, part = status(parts[0]).curHp;
  // Both hits are sent to the core. With true as the last argument the 100 goes to the open part,
  // with false the 7 stays on the core.
  actions(boss).playDamageEvent(maren, 100, true);
  actions(boss).playDamageEvent(maren, 7, false);  // a projectile hits the part that it was aimed at
  EXPECT_EQ(status(parts[0]).curHp, part - 100);
  EXPECT_EQ(status(boss).curHp, core - 7);
  EXPECT_TRUE(playUntil([&] { return !isOpen(); }, 5));
}

TEST_F(SummonBossTest, ManualBossFollowsPatternList) {
  using enum SummonScript::PATTERN;
  dummy({2, 0, 12}, BLUE, marenId);
  setPatterns(manual, {SKILL_1, LEFT_90, LEFT_90, MOVE, MOVE, SKILL_FIX, TURN});
  summon(manual, {12, 0, 5});
  const auto turn = ActorState::SUMMON_TURN;
  // The second MOVE leaves no state behind, so the first six patterns give five actions. The final
  // TURN is left for the interruption below.
  EXPECT_EQ(nextDeeds(5), (std::vector{ActorState::SKILL1, turn, turn, ActorState::MOVE, ActorState::SKILL_FIX}));
  // The boss is at the edge of its area, where the second walk was impossible.
  EXPECT_NEAR(length(boss->position()), ManualSummonAI::radius, 0.1f);
  // Two left turns take the boss from 270 to 90 degrees, so it walks along +x and z stays as it
  // was.
  EXPECT_NEAR(boss->position().z, 5, 0.1f);
  EXPECT_EQ(status(boss).dmgStat->commonAttackNotAccuracyCount, 0);  // it had no target

  // An interrupted turn is still completed; a turn by an unknown angle is ignored.
  ASSERT_TRUE(playUntil([&] { return state(boss) == turn; }, 5));
  ai(boss).isPause = true;
  actions(boss).playIdle();
  // The boss faced 90 degrees before this turn, so 270 means that the whole half turn was applied
  // although playIdle cut it short.
  EXPECT_NEAR(boss->euler().y, 270, 0.1f);
  Command::send(boss, commands::Turn{-900});
  EXPECT_EQ(state(boss), ActorState::IDLE);
}

TEST_F(SummonBossTest, DestroyedPartLosesItsAttack) {
  using enum SummonScript::PATTERN;
  dummy({10, 0, 5}, BLUE, marenId);
  setPatterns(manual, {SKILL_1, SKILL_2, TURN});
  summon(manual, {12, 0, 5}, "100000,500,500,0");
  // The third part enters dead, and SKILL_1 is passed over for it, so the first action is the
  // second entry of the list.
  EXPECT_EQ(nextDeeds(2), (std::vector{ActorState::SKILL2, ActorState::SUMMON_TURN}));
}

TEST_F(SummonBossTest, StatueAttacksWithoutMoving) {
  using enum SummonScript::PATTERN;
  const GameObject maren = dummy({10, 0, 7}, BLUE, marenId);
  setPatterns(statue, {MOVE, TURN, SKILL_2});
  summon(statue, {14, 0, 7});
  // The statue can neither walk nor turn: in place of MOVE it plays SKILL_FIX, in place of TURN it
  // plays SKILL_SELECT.
  EXPECT_EQ(nextDeeds(3), (std::vector{ActorState::SKILL_FIX, ActorState::SKILL_SELECT, ActorState::SKILL2}));
  const int before = status(maren).curHp;
  // nextDeeds returns as soon as SKILL2 begins, before its hit has to land, so the damage needs
  // this time.
  app->runFor(3);
  EXPECT_LT(status(maren).curHp, before);
  EXPECT_NEAR(boss->position().x, 14, 0.01f);
}

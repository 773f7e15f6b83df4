// Attacks and skills, from the command to the hit, of units without AI.
#include "battle/ai/extension_ai_handler.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/command.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/game_time_manager.h"
#include "battle/fx/tween/fx_throw_n_target.h"
#include "battle/hud/setting_panel.h"
#include "battle/loading/placement_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/actor_state_skill.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "battle_test.h"
#include "core/base/setting_manager.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_script.h"
#include "data/tables/pattern_script.h"
#include "engine/data/template.h"
#include "engine/scene/clock.h"
#include "engine/view/particles.h"

using namespace engine;
using BUFF_KIND = Unit::BUFF_KIND;

namespace {

constexpr int emberId = 9125, marenId = 1, tobinId = 2, odaId = 3, thessaId = 5, vixId = 6, lumenId = 8, quillId = 9,
              bastionId = 10;
constexpr int stopper = 307, barrelId = 9301;  // `stopper`: a monster that survives every test

// Fixture for units placed with NO_AI, which act when a test commands them. A test places units,
// sets a target with aim() where the attack needs one, calls a play method, waits with finish()
// and then reads HP, buffs and points. openField() runs in the constructor, so the field is ready
// before the test body places its first unit.
struct SkillTest : BattleTest {
  SkillTest() {
    SettingManager::Instance()->setGraphic(2);  // with all effects
    openField();
  }

  // By default the hero stands at x = 6, z = 7, on the same row as enemy(x). So enemy(8) is 2
  // ahead of it and enemy(4) is 2 behind it, and the distances in the tests follow from that.
  GameObject hero(int id, int rank = 10, Vec3 position = {6, 0, 7}) { return place(id, BLUE, position, NO_AI, rank); }
  GameObject enemy(float x, float z = 7) { return place(stopper, RED, {x, 0, z}, NO_AI); }

  static StageAnimationHandler& actions(const GameObject& unit) { return *unit->get<StageAnimationHandler>(); }
  static StageUnitStatus& status(const GameObject& unit) { return *unit->get<StageUnitStatus>(); }
  // Compares with full HP, so a unit that was hit once stays hurt until it is healed. Tests that
  // hit the same unit again compare HP or hit counts instead, or put the round without damage
  // first.
  static bool isHurt(const GameObject& unit) { return status(unit).curHp < status(unit).GetBaseHP(); }
  static bool carries(const GameObject& unit, BUFF_KIND kind) { return actions(unit).buffHandler->getBuffExist(kind); }
  // Writes the target straight into the AI handler, so that an attack has one although no AI looks
  // for it.
  static void aim(const GameObject& unit, const GameObject& target) { actions(unit).aihandler->target = target; }
  // Returns a skill's row to be changed, for cases that the shipped tables lack. Each test reloads the tables.
  static HeroSkill& rowOf(const GameObject& unit, int index) {
    return const_cast<HeroSkill&>(actions(unit).script->GetSkill(index));
  }

  // Waits until the unit has ended its attack or skill. Returns the game time that this took.
  float finish(const GameObject& unit) {
    const double began = gameClock().gameTime;
    // A skill that doesn't end within the limit fails here, but the method still returns the
    // elapsed time and the test goes on.
    EXPECT_TRUE(playUntil([&] { return !actions(unit).CheckPlayingSkill(); }, 20));
    return float(gameClock().gameTime - began);
  }
  // Whatever a test leaves in the log fails it, even if its own checks passed.
  void TearDown() override { EXPECT_EQ(log.all(), ""); }
};

// The foe differs from the hero in z alone (8.5 against 7), so a hero that has turned to it faces
// (0, 0, 1), which the check of forward().z relies on.
TEST_F(SkillTest, NormalAttackTakesReturnedTime) {
  const GameObject maren = hero(marenId), foe = enemy(6, 8.5f);
  aim(maren, foe);
  const float seconds = actions(maren).playSKill1(foe);
  EXPECT_EQ(actions(maren).GetNowState(), ActorState::SKILL1);
  EXPECT_NEAR(maren->forward().z, 1, 1e-4f);
  // The command itself must not hurt. The damage comes later, while the clip plays.
  EXPECT_FALSE(isHurt(foe));
  // The state ends before the whole clip would have run, so callers must wait for the returned
  // time and not for the clip's length.
  EXPECT_LT(seconds, actions(maren).aniSkills[1]->length());
  EXPECT_NEAR(finish(maren), seconds, 0.05f);
  EXPECT_TRUE(isHurt(foe));
  EXPECT_EQ(actions(maren).GetNowState(), ActorState::IDLE_BATTLE);
}

TEST_F(SkillTest, BurstSpeedsUpHardSkill) {
  const GameObject maren = hero(marenId), foe = enemy(8);
  aim(maren, foe);
  const float usual = actions(maren).playSKillHard(foe);
  EXPECT_NEAR(finish(maren), usual, 0.05f);
  // With this flag the same attack must take less than half the time. The second finish() proves
  // that it is really played faster and that the smaller number isn't just returned.
  actions(maren).aihandler->isChanceNormalAtk = true;
  const float quick = actions(maren).playSKillHard(foe);
  EXPECT_LT(quick, usual / 2);
  EXPECT_NEAR(finish(maren), quick, 0.05f);
}

// Points are to be spent by a hit, not by starting a skill. Three skills run into the void here,
// and the points filled in once before them must still suffice at the end.
TEST_F(SkillTest, SkillWithoutTargetKeepsPoints) {
  const GameObject maren = hero(marenId);
  rowOf(maren, 3).Type = HeroSkill::TYPE::NORMAL;
  actions(maren).playCountMax();
  for (const Command::Type command : {Command::commandPlaySkill3, Command::commandPlaySkillHard}) {
    // The hero is alone on the field, so "99" names no unit. The skill has to play nevertheless,
    // which the next check confirms before waiting for its end.
    Command::send(maren, command, {maren->position(), "99"});
    EXPECT_TRUE(actions(maren).CheckPlayingSkill());
    finish(maren);
  }
  actions(maren).playFixSKill();  // without a target, which the command writes as "0"
  finish(maren);
  EXPECT_TRUE(actions(maren).enableFixSkill());
  EXPECT_FALSE(actions(maren).isSkillOn);
}

// Despite its name, GetRandomNormalIndex() walks through the list in order and starts again at its
// end: with {0, 2} four calls give 0, 2, 0, 2. An empty list gives 0, so a caller still gets a
// usable index.
TEST_F(SkillTest, NormalAttacksInSequence) {
  StageAnimationHandler& quill = actions(hero(quillId));
  quill.enableNormalSkills = {0, 2};
  for (const int expected : {0, 2, 0, 2}) EXPECT_EQ(quill.GetRandomNormalIndex(), expected);
  quill.enableNormalSkills.clear();
  EXPECT_EQ(quill.GetRandomNormalIndex(), 0);
}

// The two heroes differ in rank, 9 and 10. isSkillOK(true) asks for the first skill and
// isSkillOK(false) for the second, which the hero of rank 9 must not get, however many attacks it
// makes.
TEST_F(SkillTest, AttacksChargeLearnedSkills) {
  StageAnimationHandler &young = actions(hero(marenId, 9)), &grown = actions(hero(quillId, 10, {6, 0, 3}));
  StageAnimationHandler& monster = actions(place(emberId, RED, {15, 0, 7}, NO_AI));
  for (int attacks = 1; attacks <= 6; ++attacks) {
    // Ends an attack without playing one, which is enough to count it. After the fifth call the
    // skill is ready, and the sixth must not undo that.
    for (StageAnimationHandler* unit : {&young, &grown, &monster}) unit->endAttack();
    EXPECT_EQ(young.isSkillOK(true), attacks >= 5);
    EXPECT_FALSE(young.isSkillOK(false));
    EXPECT_EQ(grown.isSkillOK(false), attacks >= 5);
  }
  EXPECT_EQ(monster.battlePoint3(), 0);  // the monster has no skill to charge

  // A cost of 0 in the table must not become a maximum of 0. After the recalculation the maxima
  // are 2 and 6, so the skill still has to be charged.
  rowOf(young.object(), 3).BattlePoint = 0;
  young.ChangeMaxBattlePoint();
  EXPECT_EQ(std::pair(young.maxBattlePoint3(), young.maxBattlePoint4()), std::pair(2, 6));
}

// The first argument picks the counter, 3 or 4, and a change to one must leave the other alone.
// Both ends are clamped: adding 99 stops at the maximum, and taking 99 away stops at 0.
TEST_F(SkillTest, BattlePointsChargeSkillsSeparately) {
  StageAnimationHandler& maren = actions(hero(marenId));
  maren.addBattlePoint(3, 99);
  maren.addBattlePoint(4, 2);
  EXPECT_EQ(std::pair(maren.battlePoint3(), maren.battlePoint4()), std::pair(maren.maxBattlePoint3(), 2));
  maren.addBattlePoint(3, -99);
  maren.SetBattlePointMax(4);
  // Numbers without a counter are ignored: 1 and 5 lie on either side of the valid 3 and 4, and
  // neither may change a value.
  for (const int other : {1, 5}) maren.addBattlePoint(other, 1);
  EXPECT_EQ(std::pair(maren.battlePoint3(), maren.battlePoint4()), std::pair(0, maren.maxBattlePoint4()));
}

// A change skill asked for during an attack is remembered in isChangeSkillWait and doesn't cut the
// attack off. When the blow ends, the waiting skill starts by itself and the flag is cleared.
TEST_F(SkillTest, ChangeSkillWaitsForCurrentAttack) {
  const GameObject maren = hero(marenId), foe = enemy(8);
  aim(maren, foe);
  const float blow = actions(maren).playSKillHard(foe);
  actions(maren).playChangeSkill(true);
  EXPECT_EQ(actions(maren).GetNowState(), ActorState::SKILLHARD);
  EXPECT_TRUE(actions(maren).isChangeSkillWait);
  // The 0.1 s beyond the blow leaves time for the change of state, but is short enough to find the
  // new skill still playing.
  app->runFor(blow + 0.1f);
  EXPECT_EQ(actions(maren).GetNowState(), ActorState::SKILL_FIX);
  EXPECT_FALSE(actions(maren).isChangeSkillWait);
}

// The skill works in an area around the hero at x = 6, not just ahead of it. The foes at 8 and 4
// are both 2 away and are hit, though one stands behind, while the foe at 12 is 6 away and is
// spared.
TEST_F(SkillTest, SkillHitsItsAreaAndSpendsItsPoints) {
  const GameObject maren = hero(marenId), near = enemy(8), behind = enemy(4), far = enemy(12);
  actions(maren).playCountMax();
  aim(maren, near);
  actions(maren).playFixSKill();
  EXPECT_TRUE(actions(maren).isSkillOn);
  finish(maren);
  for (const GameObject& foe : {near, behind, far}) {
    EXPECT_EQ(isHurt(foe), foe != far);
    // Damage and stun must reach the same units, so both checks use the same condition.
    EXPECT_EQ(carries(foe, BUFF_KIND::BUFF_STUN), foe != far);
  }
  EXPECT_EQ(actions(maren).battlePoint3(), 0);
  // The two skills are paid from separate counters: the first one is down to 0, the other is still
  // full from playCountMax().
  EXPECT_TRUE(actions(maren).enableSelectSkill());
  EXPECT_FALSE(actions(maren).isSkillOn);
}

// The events in the models' clips must cause the damage and the buffs that the table states.
TEST_F(SkillTest, BallHeroSkillsMatchTable) {
  for (const int id : {13, 14, 15, 16})
    for (const int index : {3, 4, 5}) {
      SCOPED_TRACE(format("hero {0}, skill {1}", id, index));
      // New units for each round, since isHurt() and carries() would otherwise still report what
      // an earlier skill did.
      const GameObject caster = hero(id, 20), foe = enemy(8);
      // Row 5 has no call of its own. playActiveSKill(false) plays row 4 by default and row 5 if
      // AdditionalSkillIndex is set, while playActiveSKill(true) plays row 3.
      status(caster).herodata->AdditionalSkillIndex = index == 5;
      const HeroSkill& skill = rowOf(caster, index);
      // The buffs of a skill aimed at enemies are looked for on the foe, those of other skills on
      // the caster.
      const GameObject target = skill.IsEnemyTarget() ? foe : caster;
      actions(caster).playCountMax();
      aim(caster, foe);
      actions(caster).playActiveSKill(index == 3);
      for (const TableRow<BuffScript>& buff : {skill.Buff1, skill.Buff2}) {
        // An empty slot has to be ruled out first, as the row behind it is read in the same
        // condition.
        if (!buff || buff->Timer < 1) continue;
        // Watched while the skill runs and not after finish(), because a buff may be over before
        // the skill is.
        EXPECT_TRUE(playUntil([&] { return carries(target, buff->Kind); }, 3)) << buff->ID;
      }
      finish(caster);
      EXPECT_EQ(isHurt(foe), skill.Damage > 0);
      EXPECT_FALSE(isHurt(caster));
      // The next pair is placed on the same spots, so the old one must be out of the way or it
      // could be hit too.
      for (const GameObject& unit : {caster, foe}) unit->setActive(false);
    }
  // Hero 14 is placed anew and has played nothing, so the revival must come with the hero itself
  // and not from one of the skills above.
  EXPECT_TRUE(actions(hero(14)).buffHandler->IsPossibleRevival());
}

TEST_F(SkillTest, BossSpecialSkills) {
  // Declared before the table because its conditions capture them by reference. Each round assigns
  // new units and places, and the same conditions then judge those.
  GameObject boss, near;
  Vec3 lair, nearPlace;
  const auto isBeside = [](const GameObject& unit, Vec3 where) { return distance(unit->position(), where) < 1; };
  const struct {
    int id;
    const char* deed;
    std::function<bool()> isDone;
  } cases[] = {
      {9011, "runs at the farthest", [&] { return boss->position().x < nearPlace.x; }},
      {9031, "pulls all around it", [&] { return isBeside(near, lair); }},
      {9051, "is elsewhere", [&] { return distance(boss->position(), lair) > 2; }},
      {9081, "changes places", [&] { return isBeside(boss, nearPlace) && isBeside(near, lair); }},
      {9101, "multiplies", [&] { return bool(hub().unitController->findUnit(9511)); }},
      {9121, "grows", [&] { return boss->localScale().x > 2; }},
      {9131, "tears a hero out", [&] { return !near->active(); }},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(std::to_string(each.id) + " " + each.deed);
    openField();
    // The boss starts at x = 14, one hero stands at 10 and the other at 5. A boss that runs at the
    // farthest has to pass x = 10, so its condition isn't met by one that stops at the nearer
    // hero.
    boss = place(each.id, RED, {14, 0, 7}, NO_AI);
    near = hero(marenId, 60, {10, 0, 7});
    hero(tobinId, 60, {5, 0, 9});
    // Both places are noted before the skill starts, since several of these skills move the boss
    // or the hero and are judged by where the units stood.
    lair = boss->position();
    nearPlace = near->position();
    aim(boss, near);
    actions(boss).playCountMax();
    actions(boss).playSelectSKill();
    EXPECT_TRUE(playUntil(each.isDone, 2));
  }
}

// The foe at x = 11 is 1 away from the hero at 10 but 1.5 away from the bunny at 12.5. Choosing
// the bunny therefore shows that it attracts, not that it is nearest.
TEST_F(SkillTest, SummonedBunnyAttractsStoppersAndBursts) {
  const GameObject maren = hero(marenId, 60, {10, 0, 7}), foe = enemy(11), bystander = enemy(14);
  const GameObject bunny = hub().placementmanager->InitSummonObject(9511, {12.5f, 0, 7}, Quat(), maren, maren);
  app->runFor(0.5f);
  // Without AI the foe doesn't search by itself, so the search is started by hand with the target
  // rule of the foe's own pattern.
  actions(foe).aihandler->findTarget(PatternScript::GET(actions(foe).script->pattern_id)->target);
  EXPECT_EQ(actions(foe).aihandler->target, bunny);

  EXPECT_FALSE(isHurt(bystander));
  // Enough damage to destroy the bunny, whose burst must then reach the bystander 1.5 away but not
  // hurt the hero who summoned it.
  actions(bunny).playDamageEvent(foe, 1'000'000, true);
  EXPECT_TRUE(playUntil([&] { return isHurt(bystander); }, 1));
  EXPECT_FALSE(isHurt(maren));
}

TEST_F(SkillTest, InterruptedSkillKeepsPointsBeforeFirstHit) {
  const GameObject maren = hero(marenId), foe = enemy(8);
  // The round without a hit has to come first, as the foe stays hurt after the other one.
  for (const auto& [seconds, isSpent] : {std::pair{0.7f, false}, {0.9f, true}}) {  // the skill hits at 0.8 s
    actions(maren).playCountMax();
    actions(maren).playFixSKill();
    app->runFor(seconds);
    actions(maren).playIdle();
    EXPECT_EQ(actions(maren).enableFixSkill(), !isSpent);
    EXPECT_FALSE(actions(maren).isSkillOn);
    // A hit that was still to come when the skill was broken off must not arrive afterwards, so
    // the foe is checked only after another second.
    app->runFor(1);
    EXPECT_EQ(isHurt(foe), isSpent);
  }
}

TEST_F(SkillTest, ConsecutiveAttacksEachHit) {
  const GameObject maren = hero(marenId), foe = enemy(7.5f);
  aim(maren, foe);
  // Each speed is used twice in a row, so that an attack is also tested right after one of the
  // same length. Very fast clips must not skip the event that causes the hit.
  for (const float faster : {0.f, 0.f, 500.f, 500.f}) {
    actions(maren).herodata->AtkSpeed = faster;
    // HP is noted anew for each attack, because the foe is already hurt after the first.
    const int before = status(foe).curHp;
    actions(maren).playSKill0(foe);
    finish(maren);
    EXPECT_LT(status(foe).curHp, before) << faster;
  }
}

// The charge given at the start covers both skills. A join skill uses up the part for the first
// skill, and removing the charge then takes away the unused part for the second.
TEST_F(SkillTest, FirstUseChargeIsSpentByJoinSkill) {
  const GameObject maren = hero(marenId, 10, {2, 0, 2}), oda = hero(odaId), foe = enemy(8);
  actions(oda).playGetCountFirstEnemy();
  actions(oda).playJoinSkill(true, maren, {foe});
  finish(oda);
  EXPECT_FALSE(actions(oda).enableFixSkill());
  EXPECT_TRUE(actions(oda).enableSelectSkill());
  actions(oda).removeGetCountFirstEnemy();
  EXPECT_FALSE(actions(oda).enableSelectSkill());
}

TEST_F(SkillTest, DropBuffAppliesAndShowsSign) {
  const GameObject maren = hero(marenId), box = enemy(12);
  const BuffScript& buff = *rowOf(hero(odaId, 10, {2, 0, 2}), 3).Buff1;
  // The list starts with a null entry, which must be passed over without keeping the hero behind
  // it from getting the buff.
  actions(box).AddDropBuff(buff.ID, {nullptr, maren});
  EXPECT_TRUE(carries(maren, buff.Kind));
  const GameObject sign = findObject("item_buff01(Clone)");
  ASSERT_TRUE(sign);
  // The sign is switched off and not necessarily destroyed, so the test keeps the object and asks
  // whether it is active.
  EXPECT_TRUE(playUntil([&] { return !sign->active(); }, 5));
  actions(box).AddDropBuff(122, {maren});
  EXPECT_TRUE(findObject("item_buff00(Clone)")) << "defence has no look of its own";
}

TEST_F(SkillTest, LoopSkillEndsWithItsBuffs) {
  const GameObject oda = hero(odaId);
  rowOf(oda, 3).Loop = 4;  // rounds of 1.2 s
  // The first case asks the loop to end early, the second breaks it off and the third lets it run,
  // which takes 4 x 1.2 = 4.8 s. Asked at 2.5 s, the skill goes on until 3.2 s, whereas playIdle()
  // ends it at once.
  const struct {
    float askedAt, cutOffAt, endsAt;
  } cases[] = {{2.5f, 0, 3.2f}, {0, 2.5f, 2.5f}, {0, 0, 4.8f}};
  for (const auto& c : cases) {
    actions(oda).playFixSKill();
    // At least 1 s passes in each case, so that the buff is seen at work before its end is tested.
    // The third case has no time of its own and waits just this long.
    const float waited = std::max({1.f, c.askedAt, c.cutOffAt});
    app->runFor(waited);
    EXPECT_TRUE(carries(oda, BUFF_KIND::BUFF_RATE_ATK));
    if (c.askedAt > 0) actions(oda).shortenLoopSkill();
    if (c.cutOffAt > 0) actions(oda).playIdle();
    // finish() measures only the rest of the skill, so the time already waited is added to get the
    // moment of its end.
    EXPECT_NEAR(waited + finish(oda), c.endsAt, 0.1f);
    EXPECT_FALSE(carries(oda, BUFF_KIND::BUFF_RATE_ATK));
    EXPECT_FALSE(actions(oda).isPlayLoopSkill);
  }
}

TEST_F(SkillTest, JoinSkillCostsNoPoints) {
  const GameObject maren = hero(marenId, 10, {2, 0, 2}), oda = hero(odaId, 20), foe = enemy(8), other = enemy(4);
  actions(oda).herodata->AdditionalSkillIndex = 1;
  actions(oda).playCountMax();

  // A unit that is busy with its own attack must refuse to join, and one called with an empty list
  // of targets must not start at all.
  actions(oda).playSKill0(nullptr);
  actions(oda).playJoinSkill(false, maren, {foe});
  EXPECT_FALSE(actions(oda).isJoinSkill);
  finish(oda);
  actions(oda).playJoinSkill(false, maren, {});
  EXPECT_FALSE(actions(oda).CheckPlayingSkill());

  actions(oda).playJoinSkill(false, maren, {foe});
  EXPECT_TRUE(actions(oda).isLinkSkill);
  finish(oda);
  EXPECT_TRUE(isHurt(foe));
  // Both enemies stand 2 away from the hero, one ahead and one behind. Only the one in the list
  // may be hit.
  EXPECT_FALSE(isHurt(other));
  EXPECT_TRUE(actions(oda).enableSelectSkill());
  EXPECT_FALSE(actions(oda).isJoinSkill || actions(oda).isLinkSkill);
}

// The foe is 7 away, so at 0.8 s the projectile, thrown 0.2 s before, is still on its way. Damage
// and buff have to wait for the impact and must not come with the throw.
TEST_F(SkillTest, ProjectilesApplyDamageAndBuffsOnImpact) {
  const GameObject vix = hero(vixId), foe = enemy(13);
  aim(vix, foe);
  actions(vix).playSelectSKill();
  app->runFor(0.8f);  // the projectile is thrown at 0.6 s
  EXPECT_FALSE(isHurt(foe) || carries(foe, BUFF_KIND::BUFF_RATE_ATK));
  finish(vix);
  EXPECT_TRUE(isHurt(foe));
  EXPECT_TRUE(carries(foe, BUFF_KIND::BUFF_RATE_ATK));

  actions(vix).actorFxEvent->ThrowBuffEvent(1);  // outside a skill
  EXPECT_FALSE(findObject("shot_fire(Clone)"));
}

TEST_F(SkillTest, PiercingShotHitsEachEnemyOnce) {
  // The friend at x = 8 stands in the line of fire between the shooter at 6 and the first enemy at
  // 10. The shot has to pass it without harm.
  const GameObject tobin = hero(tobinId), friendly = hero(marenId, 10, {8, 0, 7});
  const GameObject first = enemy(10), second = enemy(16), aside = enemy(12, 10);
  aim(tobin, first);
  actions(tobin).aihandler->extensionAI->beforeTarget = first;
  actions(tobin).playFixSKill();
  finish(tobin);
  EXPECT_EQ(status(first).dmgStat->commonDamageCount, 1);
  EXPECT_EQ(status(second).dmgStat->commonDamageCount, 1);
  // The first shot must be gone before the next part, which takes whatever projectile it finds for
  // the new one.
  ASSERT_TRUE(playUntil([] { return !findFirst<FxThrowNTarget>(); }, 5));
  EXPECT_EQ(status(tobin).GetAccuracyRate(), 100);
  EXPECT_FALSE(isHurt(friendly) || isHurt(aside) || isHurt(tobin));

  // A shot that doesn't pierce ends at the first enemy.
  actions(tobin).playFixSKill();
  // The flag belongs to the flying projectile, so it can be changed only once that exists, and
  // before it has covered the 4 units to the first enemy.
  ASSERT_TRUE(playUntil([] { return bool(findFirst<FxThrowNTarget>()); }, 1));
  findFirst<FxThrowNTarget>()->isPenetration = false;
  finish(tobin);
  // The counts go on from the first shot: 1 + 1 = 2 for the first enemy, while the second keeps
  // its 1.
  EXPECT_EQ(status(first).dmgStat->commonDamageCount, 2);
  EXPECT_EQ(status(second).dmgStat->commonDamageCount, 1);
}

TEST_F(SkillTest, WidthBuffWidensShot) {
  constexpr int wider = 3308;
  // This enemy stands 1.2 beside the line of fire (8.2 against 7), too far for the usual width and
  // near enough for the wider one.
  const GameObject tobin = hero(tobinId), foe = enemy(10), beside = enemy(11, 8.2f);
  aim(tobin, foe);
  for (const bool isHit : {false, true}) {
    actions(tobin).playFixSKill();
    finish(tobin);
    EXPECT_EQ(isHurt(beside), isHit);
    // Added at the end of the round, so the first shot is fired without the buff and the second
    // with it.
    hub().buffmanager->addPassiveBuff(tobin, BuffScript::GET(wider), HeroSkill::TARGET::SELF, false, false);
  }
}

TEST_F(SkillTest, SkillsHitAttackersOfWeakestFriend) {
  // The bystander is 1 away from the helpers at x = 6, far nearer than the two bullies. A skill
  // that simply took the nearest enemy would reach the wrong one.
  const GameObject thessa = hero(thessaId, 10, {14, 0, 3}), bystander = enemy(7);
  const Units bullies{enemy(15, 3), enemy(15, 4)};
  for (const GameObject& bully : bullies) aim(bully, thessa);
  const struct {
    int hero;
    BUFF_KIND effect;
    std::ptrdiff_t reached;
  } cases[] = {{bastionId, BUFF_KIND::BUFF_PROVOKE, 2}, {tobinId, BUFF_KIND::BUFF_DONT_MOVE, 1}};
  for (const auto& c : cases) {
    const GameObject helper = hero(c.hero, 20);
    status(helper).herodata->AdditionalSkillIndex = 1;
    actions(helper).playCountMax();
    actions(helper).playSelectSKill();
    finish(helper);
    EXPECT_EQ(std::ranges::count_if(bullies, [&](const GameObject& each) { return carries(each, c.effect); }),
              c.reached);
    EXPECT_FALSE(isHurt(bystander) || carries(bystander, c.effect));
  }
}

TEST_F(SkillTest, HealingReachesOnlyFriends) {
  const GameObject thessa = hero(thessaId), maren = hero(marenId, 10, {9, 0, 7}), foe = enemy(8);
  status(maren).SetHP(100);
  actions(thessa).playFixSKill();
  finish(thessa);
  // The healing must exceed 4 % of full HP, since the base HP is divided by 25. With 5000, for
  // example, more than 300 HP must be there afterwards.
  EXPECT_GT(status(maren).curHp, 100 + status(maren).GetBaseHP() / 25);
  EXPECT_FALSE(isHurt(foe) || isHurt(thessa));
}

TEST_F(SkillTest, FallingStarsAreSharedAmongTargets) {
  const GameObject lumen = hero(lumenId);
  Units foes;
  // There are 5 stars however many foes stand there. Two foes share them and both get some; with
  // seven foes, five get one each and two go without.
  for (const std::size_t count : {2u, 7u}) {
    while (foes.size() < count) foes.push_back(enemy(8, 5 + 0.6f * float(foes.size())));
    actions(lumen).playFixSKill();
    app->runFor(0.7f);
    std::size_t stars = 0, served = 0;
    for (const GameObject& foe : foes) {
      const auto effects = foe->getAllInChildren<FxEffect>();
      const auto here = std::ranges::count(effects, "falling_star(Clone)", [](auto e) { return e->object().name; });
      stars += std::size_t(here);
      // Counts a foe once, whether one star falls on it or several, while `stars` adds up all of
      // them.
      served += here > 0;
    }
    EXPECT_EQ(stars, 5u);
    EXPECT_EQ(served, std::min<std::size_t>(count, 5));
    finish(lumen);
  }
}

TEST_F(SkillTest, BarrelExplosionHurtsUnlessBattleIsOver) {
  const GameObject maren = hero(marenId);
  // The finished battle comes first, because the hero remains hurt after the other round and would
  // spoil the check.
  for (const bool isOver : {true, false}) {
    const GameObject barrel = place(barrelId, RED, {8, 0, 7}, NO_AI);
    StageAnimationHandler::sendCommandDoDamageEvent(barrel, {.attacker = maren, .damage = 9999});
    // Set after the damage but before time runs on, so the battle is already over when the
    // explosion would hurt the hero.
    controller().isOver = isOver;
    app->runFor(1);
    EXPECT_FALSE(barrel);
    EXPECT_EQ(isHurt(maren), !isOver);
    controller().isOver = false;
  }
}

TEST_F(SkillTest, CutSceneEffectsKeepNormalSpeed) {
  const GameObject maren = hero(marenId);
  hub().gameTimeManager->SetTimeType(GameTimeManager::CHAIN_ATTACK, true);
  // One frame lets the new time scale take effect before the effect is made.
  app->frame();
  const GameObject effect = FxEffectUtil::MakeFxEffectAtActorNodeChain(findTemplate("hit_blow"), maren);
  EXPECT_EQ(layerName(effect->layer), "chain_attack");
  // The effect has to make up for the slow motion: at a time scale of 0.1 its particles must run
  // at speed 10, so that the product is 1.
  EXPECT_NEAR(effect->getInChildren<ParticleSystem>()->simulationSpeed * gameClock().timeScale, 1, 1e-4f);
  // Counted in frames, since game time is slowed here. An effect of 0.5 s at 60 frames a second
  // gets 30 + 2 frames before it must be switched off.
  app->frames(int(effect->get<FxEffect>()->_totalTime * float(targetFrameRate())) + 2);
  EXPECT_FALSE(effect->active());
}

TEST_F(SkillTest, OverlappingCameraShakesRestorePosition) {
  factory().CameraManager->setEnabled(false);  // otherwise it would move the camera back itself
  const GameObject camera = factory().CameraManager->mainCameraObject;
  const Vec3 rest = camera->localPosition();
  const GameObject blast =
      buildObjects(R"({ "FxDampingShakeCamera": { "_owner": ".", "_force": [0, 2, 0] } })", "test", *templateRoot());
  // The second shake starts while the first still runs, with the camera already displaced. It must
  // not take that position for the one to return to.
  for (int i = 0; i < 2; ++i) {
    copy(blast);
    app->runFor(0.1f);
    EXPECT_GT(distance(camera->localPosition(), rest), 0.3f);
  }
  app->runFor(1.1f);
  EXPECT_LT(distance(camera->localPosition(), rest), 1e-4f);

  SettingManager::Instance()->settingData.battleSettings[SettingPanel::SKILL_CAMERA_EFFECT] = false;
  // With the setting switched off the camera must not move at all, so this is compared exactly and
  // without a tolerance.
  const Vec3 still = camera->localPosition();
  copy(blast);
  app->runFor(0.1f);
  EXPECT_EQ(camera->localPosition(), still) << "the player wants it so";
}

TEST_F(SkillTest, ChainSkillHitsDuringSlowMotion) {
  const GameObject maren = hero(marenId), foe = enemy(8);
  for (const bool inCutScene : {false, true}) {
    SCOPED_TRACE(inCutScene);
    hub().gameTimeManager->SetTimeType(GameTimeManager::CHAIN_ATTACK, true);
    app->frame();
    const float length =
        actions(maren).PlayChainSkill(ActorStateSKILL_CHAIN::Parameters{maren->position(), foe, inCutScene});
    app->frames(5);
    EXPECT_EQ(actions(foe).GetChainAttackDamageByActor(maren), 0) << "the blow is seen first";
    // Frames are counted because game time is slowed. In the cut scene the wait covers the
    // returned length and 1.3 s more, otherwise 1 s is enough.
    app->frames(int((inCutScene ? length + 1.3f : 1) * float(targetFrameRate())));
    EXPECT_GT(actions(foe).GetChainAttackDamageByActor(maren), 0);
    EXPECT_EQ(actions(maren).GetNowState(), ActorState::SKILL_CHAIN);
    // Without a cut scene the test has to end the slow motion itself. In the other case the unit
    // must return to idle without this call.
    if (!inCutScene) hub().gameTimeManager->SetTimeType(GameTimeManager::CHAIN_ATTACK, false);
    app->frames(targetFrameRate() / 2);
    EXPECT_EQ(actions(maren).GetNowState(), ActorState::IDLE_BATTLE);
    // The next round expects the damage to be 0 again after 5 frames, so this round's total has to
    // be settled first.
    actions(foe).ShowChainAttackTotalDamage();
  }
}

}  // namespace

// Every kind of buff on a hero who faces an enemy: what changes while it lasts, and what is different afterwards.
#include <map>
#include <set>

#include "battle/ai/stage_unit_controller.h"
#include "battle/buffs/condition_buff_manager.h"
#include "buff_test.h"
#include "data/hero_data.h"
#include "engine/scene/clock.h"

using namespace engine;

namespace {

using BUFF_KIND = Unit::BUFF_KIND;
using enum Unit::BUFF_KIND;

// Facts are named with the way they go, in alphabetical order. A kind that isn't listed changes nothing here: it only
// adds to its sum, for a hit, a heal or a death to ask for.
struct Case {
  std::string during{};
  std::string after{};
  float value = 20;
};
const std::string allFive = "atk+ atkSpeed+ def+ maxHp+ speed+";
const std::string moved = "moved+";
const std::string rammed = "enemyHurt+ enemyMoved+ moved+";

// clang-format off
const std::map<BUFF_KIND, Case> cases{
    {BUFF_RATE_MAX_HP, {"maxHp+"}}, {BUFF_RATE_ATK, {"atk+"}}, {BUFF_RATE_DEF, {"def+"}},
    {BUFF_RATE_ATK_SPEED, {"atkSpeed+"}}, {BUFF_RATE_MOVE_SPEED, {"speed+"}}, {BUFF_RATE_ALL_STAT, {allFive}},
    {BUFF_RATE_CRITICAL, {"critical+"}}, {BUFF_RATE_CRITICAL_DAMAGE, {"criticalDamage+"}},
    {BUFF_RATE_REGEN_HP, {"regen+"}}, {BUFF_RATE_BREAK_REGEN_HP, {"restRegen+"}},
    {BUFF_STAT_CHANGE, {"atk- def+"}},
    {BUFF_HISTORY_TARGET_ATK, {"atk+"}}, {BUFF_HISTORY_TARGET_DEF, {"def+"}},
    {BUFF_HISTORY_HP, {"maxHp+"}}, {BUFF_HISTORY_ATK, {"atk+"}}, {BUFF_HISTORY_DEF, {"def+"}},
    {BUFF_HISTORY_ATK_SPEED, {"atkSpeed+"}}, {BUFF_HISTORY_MOVE_SPEED, {"speed+"}},
    {BUFF_SKILL_TYPE1_RANGE, {"lineWidth+"}}, {BUFF_SKILL_TYPE1_DISTANCE, {"lineLength+"}},
    {BUFF_SKILL_TYPE2_RANGE, {"fanAngle+"}}, {BUFF_SKILL_TYPE2_DISTANCE, {"fanReach+"}},
    {BUFF_SKILL_TYPE3_RANGE, {"circle+"}},

    {BUFF_KNOCK_DOWN, {"down+ joinsChain- moved+", moved, 2}},
    {BUFF_KNOCK_BACK, {moved, moved, 2}},
    {BUFF_STUN, {"held+ hindered+ joinsChain- noAttack+"}},
    {BUFF_SLEEP, {"held+ hindered+ joinsChain- noAttack+"}},
    {BUFF_DONT_MOVE, {"held+ hindered+ joinsChain-"}},
    {BUFF_FEAR, {"held+ hindered+ joinsChain- moved+ noAttack+", moved}},
    {BUFF_SILENCE, {"hindered+ joinsChain-"}},
    {BUFF_PROVOKE, {"hindered+ provoked+"}},

    {BUFF_CHARGE, {rammed, rammed}},
    {BUFF_CHARGE2, {moved, moved}},
    {BUFF_CHARGE3, {rammed, rammed}},
    {BUFF_COLLISION, {moved, moved, 2}},
    {BUFF_COLLISION2, {"enemyHurt+ moved+", "enemyHurt+ moved+"}},
    {BUFF_TELEPORT, {moved, moved, 3}},
    {BUFF_POSITION_CHANGE, {"enemyMoved+ moved+", "enemyMoved+ moved+"}},
    {BUFF_PULLING2, {"enemyMoved+", "enemyMoved+"}},
    {BUFF_RUSH, {"walk+"}},
    {BUFF_HERO_OUT, {"fighters- onField-", moved}},

    {BUFF_SUPER_DEF, {"chainTarget-"}},
    {BUFF_DONT_TARGET, {"hunted-"}},
    {BUFF_REGEN_HP, {"hp+", "hp+"}},
    {BUFF_LOW_UNIT_DEATH, {"held+ hindered+ joinsChain- moved+ noAttack+", moved, 100}},  // a hero is only frightened
    {BUFF_TIME_LIMIT_DAMAGE, {"", "hp-", 1}},
    {BUFF_HOT_IMMUNE, {"weather1+"}}, {BUFF_RAIN_IMMUNE, {"weather2+"}}, {BUFF_SNOW_IMMUNE, {"weather3+"}},
    {BUFF_COLD_IMMUNE, {"weather4+"}}, {BUFF_GRAVITY_IMMUNE, {"weather5+"}}, {BUFF_MAGNETIC_IMMUNE, {"weather6+"}},
    {BUFF_ENV_IMMUNE, {"weather1+ weather2+ weather3+ weather4+ weather5+ weather6+"}},

    // These stay until somebody comes or falls.
    {BUFF_GET_HP_ENEMY, {"maxHp+", "maxHp+"}}, {BUFF_GET_ATK_ENEMY, {"atk+", "atk+"}},
    {BUFF_GET_DEF_ENEMY, {"def+", "def+"}}, {BUFF_GET_ATK_SPEED_ENEMY, {"atkSpeed+", "atkSpeed+"}},
    {BUFF_GET_MOVE_SPEED_ENEMY, {"speed+", "speed+"}},
    {BUFF_GET_HP_DOWN_HP, {"maxHp+"}}, {BUFF_GET_ATK_DOWN_HP, {"atk+"}}, {BUFF_GET_DEF_DOWN_HP, {"def+"}},
    {BUFF_GET_ATK_SPEED_DOWN_HP, {"atkSpeed+"}}, {BUFF_GET_MOVE_SPEED_DOWN_HP, {"speed+"}},

    {BUFF_COUNT, {"cost+", "cost+"}},
    {BUFF_COUNT_MAX, {"points+", "points+"}},
    {BUFF_COUNT_RESET, {"points-", "points-"}},
    {BUFF_CHANCE_NORMAL_ATK, {"burst+"}},
    {BUFF_SUMMON, {"fighters+", "", BuffTest::BARREL}},
    {BUFF_BODY_CHANGE, {"size+", "", 0.5f}},
    {BUFF_HISTORY_PASSIVE_DEL, {"maxHp-"}},  // Maren's passive skill
    {BUFF_REVIVAL, {"revival+", "revival+"}},
    {BUFF_SUPPORT_REVIVAL, {"supportRevival+", "supportRevival+"}},
};
// clang-format on

struct BuffKindsTest : BuffTest {
  using Facts = std::map<std::string, double>;
  static constexpr Vec3 heroPlace{9, 0, 7}, enemyPlace{14, 0, 7};

  BuffKindsTest() {
    // Not as a passive skill, which could be taken away.
    const int still = write({BUFF_DONT_REGEN});
    hub().buffmanager->addPassiveBuff(hero, BuffScript::GET(still), HeroSkill::TARGET::SELF, IBuff::BUFF_ADD_TYPE::MOD,
                                      0, 0, true, false);
    status(hero).herodata->Regen = status(hero).herodata->BreakRegen = 1;
    app->runFor(2);
  }

  Facts facts() const {
    const HeroBattleData& own = numbers(hero);
    const StageAnimationHandler& acts = actions(hero);
    const StageBuffHandler& carried = buffs(hero);
    const auto shaped = [](HeroSkill::TYPE type) {
      HeroSkill skill;
      skill.Type = type;
      return skill;
    };
    Units fighters;
    hub().unitController->getAll(true, fighters);
    std::erase_if(fighters, [](const GameObject& unit) { return status(unit).isDie(); });

    Facts all{
        {"hp", status(hero).curHp},
        {"maxHp", status(hero).GetBaseHP()},
        {"atk", own.GetBaseATK(&numbers(enemy))},
        {"def", own.GetBaseDEF(&numbers(enemy))},
        {"atkSpeed", own.GetBaseATKSpeed()},
        {"speed", own.GetMovingSpeed()},
        {"walk", ai(hero).getMovingSpeed() / own.GetMovingSpeed()},
        {"critical", own.GetBaseCriticalRate()},
        {"criticalDamage", own.GetBaseCriticalValue()},
        {"regen", own.GetBaseRegenHP()},
        {"restRegen", own.GetBaseBreakRegenHP()},
        {"lineWidth", acts.GetSkillValue1(shaped(HeroSkill::TYPE::LINE))},
        {"lineLength", acts.GetSkillValue2(shaped(HeroSkill::TYPE::LINE))},
        {"fanAngle", acts.GetSkillValue1(shaped(HeroSkill::TYPE::FAN))},
        {"fanReach", acts.GetSkillValue2(shaped(HeroSkill::TYPE::FAN))},
        {"circle", acts.GetSkillValue1(shaped(HeroSkill::TYPE::CIRCLE))},
        {"moved", distance(hero->position(), heroPlace) > 0.1f},
        {"enemyMoved", distance(enemy->position(), enemyPlace) > 0.1f},
        {"enemyHurt", status(enemy).dmgStat.commonGetDamage + status(enemy).dmgStat.skillGetDamage},
        {"onField", hero->active()},
        {"size", hero->localScale().x},
        {"down", acts.IsPlayKnock()},
        {"held", acts.isDebuffMove()},
        {"noAttack", acts.isDebuffAttack()},
        {"provoked", bool(acts.provokeTarget)},
        {"hindered", carried.isUnusualCondition()},
        {"joinsChain", carried.IsChainAttackCondition()},
        {"chainTarget", status(hero).IsChainAttackTargetOK()},
        {"hunted", ai(enemy).target == hero},
        {"points", acts.battlePoint3},
        {"cost", acts.maxBattlePoint3},
        {"burst", carried.chanceAtkCount},
        {"fighters", fighters.size()},
        {"revival", carried.IsPossibleRevival()},
        {"supportRevival", carried.IsPossibleSupportRevival()},
    };
    for (int env = StageDataScript::HOT; env < StageDataScript::ALL; ++env)
      all["weather" + std::to_string(env)] = carried.IsEnviromentImmune(StageDataScript::ENV(env));
    return all;
  }

  void noteChanges(const Facts& before, std::set<std::string>& changes) const {
    for (const auto& [name, value] : facts())
      if (std::abs(value - before.at(name)) > 0.001) changes.insert(name + (value > before.at(name) ? "+" : "-"));
  }

  static std::string told(const std::set<std::string>& changes) {
    std::string text;
    for (const std::string& change : changes) text += (text.empty() ? "" : " ") + change;
    return text;
  }

  // Undoes all that a kind may leave behind. The hero is half well and has a battle point.
  void reset() {
    for (const BuffPtr& buff : Buffs(buffs(hero).getActiveBuffs())) buffs(hero).removeActiveBuff(*buff);
    for (const bool isSupport : {false, true})
      while (buffs(hero).GetRevivalBuffScript(isSupport)) {
      }
    actions(enemy).conditionBuff->RefreshConditionBuff();
    actions(hero).ChangeMaxBattlePoint();
    actions(hero).battlePoint3 = 1;
    status(hero).SetHP(status(hero).GetBaseHP() / 2);
    face(hero, heroPlace, enemy, enemyPlace);
    face(enemy, enemyPlace, hero, heroPlace);
  }

  // Neither takes up the fight, though a hero that comes back would.
  void playOn(int seconds) {
    for (int frame = 0; frame < seconds * targetFrameRate(); ++frame) {
      ai(hero).isPause = true;
      app->frame();
    }
  }

  static void face(const GameObject& unit, Vec3 place, const GameObject& other, Vec3 otherPlace) {
    ai(unit).isPause = true;
    ai(unit).stopMoveToTarget();
    ai(unit).Warp(place);
    unit->lookAt(otherPlace);
    ai(unit).setTarget(other);
  }

  const GameObject hero = place(MAREN, BLUE, heroPlace, NO_AI, 10);
  const GameObject enemy = place(CORVIN, RED, enemyPlace, NO_AI, 10);
};

}  // namespace

TEST_F(BuffKindsTest, EachChangesWhatItShouldAndLeavesNothingElse) {
  int kinds = 0;
  for (int number = 1; number < enumNamesBelow<BUFF_KIND>; ++number) {
    const auto kind = BUFF_KIND(number);
    if (!nameOf(kind).starts_with("BUFF_")) continue;
    ++kinds;
    SCOPED_TRACE(nameOf(kind));
    const Case expected = cases.contains(kind) ? cases.at(kind) : Case();
    reset();
    const Facts before = facts();
    const float sum = buffs(hero).getBuffValue(kind);

    buffs(hero).addActiveBuff(write({kind, expected.value, 2, 1}), enemy, false, true, true);
    ASSERT_EQ(buffs(hero).getBuffValue(kind), sum + expected.value);
    const BuffPtr buff = buffs(hero).getActiveBuffs().front();
    const auto isOn = [&] { return std::ranges::count(buffs(hero).getActiveBuffs(), buff) > 0; };

    std::set<std::string> during, after;
    int frames = 0;
    for (; isOn() && frames < 2 * targetFrameRate(); ++frames) {
      if (frames % 8 == 0) noteChanges(before, during);
      app->frame();
    }
    const bool neverRunsOut = kind == BUFF_GET_COUNT_ENEMY || kind == BUFF_GET_COUNT_FIRST_ENEMY;
    EXPECT_NEAR(float(frames) / float(targetFrameRate()), neverRunsOut ? 2 : 1, 0.11f);
    EXPECT_EQ(buffs(hero).getBuffValue(kind), neverRunsOut ? sum + expected.value : sum);

    if (cases.contains(kind)) playOn(3);
    noteChanges(before, after);
    EXPECT_EQ(told(during), expected.during);
    EXPECT_EQ(told(after), expected.after);
  }
  EXPECT_EQ(kinds, 172);
}

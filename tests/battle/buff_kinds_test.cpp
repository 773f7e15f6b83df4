// Tests every kind of buff on a hero that faces an enemy: what changes while the buff lasts, at once or when an event
// triggers it, and what is different afterwards.
#include <map>
#include <set>

#include "battle/buffs/condition_buff_manager.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "buff_test.h"
#include "data/player/hero_data.h"
#include "engine/base/random.h"
#include "engine/scene/clock.h"

using namespace engine;

namespace {

using BUFF_KIND = Unit::BUFF_KIND;
using enum Unit::BUFF_KIND;

// Expected changes: "atk+" if the value "atk" grows, "atk-" if it falls; in alphabetical order. A kind that isn't
// listed changes none of these values by itself. Most of those have a Trial further down.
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

    // The effects of the first five stay until the next unit joins or dies.
    {BUFF_GET_HP_ENEMY, {"maxHp+", "maxHp+"}}, {BUFF_GET_ATK_ENEMY, {"atk+", "atk+"}},
    {BUFF_GET_DEF_ENEMY, {"def+", "def+"}}, {BUFF_GET_ATK_SPEED_ENEMY, {"atkSpeed+", "atkSpeed+"}},
    {BUFF_GET_MOVE_SPEED_ENEMY, {"speed+", "speed+"}},
    {BUFF_GET_HP_DOWN_HP, {"maxHp+"}}, {BUFF_GET_ATK_DOWN_HP, {"atk+"}}, {BUFF_GET_DEF_DOWN_HP, {"def+"}},
    {BUFF_GET_ATK_SPEED_DOWN_HP, {"atkSpeed+"}}, {BUFF_GET_MOVE_SPEED_DOWN_HP, {"speed+"}},

    {BUFF_COUNT, {"cost+", "cost+"}},
    {BUFF_COUNT_MAX, {"points+", "points+"}},
    {BUFF_COUNT_RESET, {"points-", "points-"}},
    {BUFF_CHANCE_NORMAL_ATK, {"burst+"}},
    {BUFF_SUMMON, {"fighters+", "", BuffTest::barrelId}},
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
    // Added as a mod's buff, because the buffs of passive skills can be removed.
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
        {"enemyHurt", status(enemy).dmgStat->commonGetDamage + status(enemy).dmgStat->skillGetDamage},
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
        {"points", acts.battlePoint3()},
        {"cost", acts.maxBattlePoint3()},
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

  // Undoes all that a kind may leave behind. The hero then has half its hit points and one battle point.
  void reset() {
    for (const BuffPtr& buff : Buffs(buffs(hero).getActiveBuffs())) buffs(hero).removeActiveBuff(*buff);
    for (const bool isSupport : {false, true})
      while (buffs(hero).GetRevivalBuffScript(isSupport)) {
      }
    actions(enemy).conditionBuff->RefreshConditionBuff();
    actions(hero).ChangeMaxBattlePoint();
    actions(hero).playCountReset();
    actions(hero).addBattlePoint(3, 1);
    status(hero).SetHP(status(hero).GetBaseHP() / 2);
    face(hero, heroPlace, enemy, enemyPlace);
    face(enemy, enemyPlace, hero, heroPlace);
  }

  // Lets time pass without a fight: a hero that comes back to the battlefield would start to fight.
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
    unit->setRotation(lookAlong(otherPlace - unit->position()));
    ai(unit).setTarget(other);
  }

  const GameObject hero = place(marenId, BLUE, heroPlace, NO_AI, 10);
  const GameObject enemy = place(CORVIN, RED, enemyPlace, NO_AI, 10);
};

// Kinds that wait for something to happen: each is measured without the buff, with it, and when it has gone again.
struct BuffTrialsTest : BuffTest {
  using Measure = std::function<double()>;
  using Slot = ConditionBuffManager::Slot;
  // The measure with the buff is `times` the measure without it, plus `plus`.
  struct Change {
    double times, plus;
  };
  struct Trial {
    Row buff;
    Measure measure;
    Change change;
    int carrier = tobinId;
    int foe = thessaId;
  };
  static constexpr int blow = 200, attackUp = 121;
  static constexpr Change aFifthMore{1.2, 0}, happens{1, 1}, prevented{0, 0}, nothing{1, 0};
  static Change plus(double amount) { return {1, amount}; }

  std::vector<Trial> trials() {
    std::vector<Trial> all;
    for (const auto& group : {controlTrials(), damageTrials(), healTrials(), reserveTrials(), familyTrials()})
      all.insert(all.end(), group.begin(), group.end());
    return all;
  }

  // clang-format off
  std::vector<Trial> controlTrials() {
    return {
      {{BUFF_RATE_STUN, 100}, inflicts(BUFF_STUN), happens},
      {{BUFF_RATE_FEAR, 100}, inflicts(BUFF_FEAR), happens},
      {{BUFF_RATE_DONT_MOVE, 100}, inflicts(BUFF_DONT_MOVE), happens},
      {{BUFF_RATE_KNOCK_BACK, 100}, inflicts(BUFF_KNOCK_BACK), happens},
      {{BUFF_RATE_KNOCK_DOWN, 100}, [this] { return floorsFoe(); }, happens},
      {{BUFF_RATE_LOW_UNIT_KNOCK_DOWN, 100}, [this] { return floorsFoe(); }, happens, tobinId, blotId},
      {{BUFF_RATE_LOW_UNIT_KNOCK_DOWN, 100}, [this] { return floorsFoe(); }, nothing},
      {{BUFF_KNOCK_DOWN_TIME, 1}, [this] { return secondsDown(); }, plus(1)},
      {{BUFF_KNOCK_DOWN_RESIST, 100}, takes(BUFF_KNOCK_DOWN), prevented},
      {{BUFF_KNOCK_BACK_RESIST, 100}, takes(BUFF_KNOCK_BACK), prevented},
      {{BUFF_STUN_RESIST, 100}, takes(BUFF_STUN), prevented},
      {{BUFF_FEAR_RESIST, 100}, takes(BUFF_FEAR), prevented, marenId},
      {{BUFF_SLEEP_RESIST, 100}, takes(BUFF_SLEEP), prevented},
      {{BUFF_SILENCE_RESIST, 100}, takes(BUFF_SILENCE), prevented},
      {{BUFF_PROVOKE_RESIST, 100}, takes(BUFF_PROVOKE), prevented},
      {{BUFF_DONT_MOVE_RESIST, 100}, takes(BUFF_DONT_MOVE), prevented},
      {{BUFF_PULLING_RESIST, 100}, [this] { return isPulled(); }, prevented},
      {{BUFF_BAD_BUFF_IMMUNE_RESIST, 100}, takes(BUFF_RATE_DEF), prevented},
      {{BUFF_BAD_BUFF_IMMUNE}, takes(BUFF_RATE_DEF), prevented},
      {{BUFF_GOOD_BUFF_IMMUNE}, takes(BUFF_RATE_DEF, Unit::BUFF_SORT::BUFF), prevented},
    };
  }

  std::vector<Trial> damageTrials() {
    const Measure attack = [this] { return damage(carrier, foe, 0); };
    const Measure attackOnHidden = [this] {
      return whileFoeHas(BUFF_DONT_TARGET, [this] { return numbers(carrier).GetBaseATK(&numbers(foe)); });
    };
    const Measure attackOnSilenced = [=, this] { return whileFoeHas(BUFF_SILENCE, attack); };
    const Measure luck = [this] {
      status(carrier).herodata->RandomDamage = 500;
      seedRandom(1);
      return numbers(carrier).GetBaseRandomDamage();
    };
    const Measure reflected = [this] { return gainOf(foe, [this] { hit(carrier, blow, foe); }); };
    return {
      {{BUFF_RATE_NORMAL_ATK, 20}, attack, aFifthMore},
      {{BUFF_RATE_SKILL_ATK, 20}, attack, nothing},
      {{BUFF_RATE_SKILL_ATK, 20}, [this] { return damage(carrier, foe, 3); }, aFifthMore},
      {{BUFF_RATE_GET_DAMAGE, 20}, [this] { return damage(foe, carrier, 0); }, aFifthMore},
      {{BUFF_RATE_RANDOM_DAMAGE, 20}, luck, aFifthMore},
      {{BUFF_HATE_WOMAN, 20}, attack, aFifthMore},
      {{BUFF_HATE_MAN, 20}, attack, nothing},
      {{BUFF_HATE_MAN, 20}, attack, aFifthMore, tobinId, quillId},
      {{BUFF_CONDITION_ADD_DAMAGE, 20}, attack, nothing},
      {{BUFF_CONDITION_ADD_DAMAGE, 20}, attackOnSilenced, aFifthMore},
      {{BUFF_HIDE_DETECT, 20}, attackOnHidden, aFifthMore},
      {{BUFF_MYTH_TARGET_ATK, 20}, own(Slot::ATK), aFifthMore},
      {{BUFF_MYTH_TARGET_DEF, 20}, own(Slot::DEF), aFifthMore, CORVIN},
      {{BUFF_LITERATURE_TARGET_ATK, 20}, own(Slot::ATK), aFifthMore, tobinId, quillId},
      {{BUFF_LITERATURE_TARGET_DEF, 20}, own(Slot::DEF), aFifthMore, CORVIN, quillId},
      {{BUFF_SUPER_DEF}, [this] { return gainOf(carrier, [this] { hit(carrier, blow, foe); }); }, prevented},
      {{BUFF_REVERSE_DAMAGE, 25}, reflected, plus(-blow / 4)},
    };
  }

  std::vector<Trial> healTrials() {
    const auto gain = [this](std::function<void()> event) { return [=, this] { return gainOf(carrier, event); }; };
    const auto healed = [this](std::function<void()> event) {
      return [=, this] {
        const int maximum = status(carrier).GetBaseHP();
        return 100 * gainOf(carrier, event) / maximum;
      };
    };
    const auto heal = [this] { buffs(carrier).addActiveBuff(write({BUFF_REGEN_HP, 10, 0, 0}), carrier); };
    const auto rest = [this] {
      status(carrier).herodata->Regen = 1;
      app->runFor(2);
      status(carrier).herodata->Regen = 0;
    };
    return {
      {{BUFF_RATE_HP_DRAIN, 25}, gain([this] { hit(foe, blow, carrier); }), plus(blow / 4)},
      {{BUFF_RATE_HP_DAMAGE_DRAIN, 25}, gain([this] { hit(carrier, blow, foe); }), plus(blow / 4)},
      {{BUFF_REGEN_HP_RATE, 20}, gain(heal), aFifthMore},
      {{BUFF_CURSE_DAMAGE}, gain(heal), {-1, 0}},
      {{BUFF_DONT_REGEN}, gain(rest), prevented},
      {{BUFF_GET_REGEN_HP_TEAM_DIE, 10}, healed([this] { mateFalls(); }), plus(10)},
      {{BUFF_TEAM_DEATH_GET_HP, 10}, healed([this] { mateFalls(); }), plus(10)},
      {{BUFF_KILL_GET_HP, 10}, healed([this] { enemyFalls(carrier); }), plus(10)},
      {{BUFF_DEATH_GET_HP, 10}, healed([this] { enemyFalls({}); }), plus(10)},
    };
  }

  std::vector<Trial> reserveTrials() {
    const Measure points = [this] {
      actions(carrier).playCountReset();
      actions(foe).CheckBuffGetCountEnemy();
      return actions(carrier).battlePoint3();
    };
    const Measure crossesMark = [this] {
      status(carrier).SetHP(status(carrier).GetBaseHP() / 2 + 10);
      hit(carrier, 20);
      return takeOff(carrier, BUFF_RATE_ATK);
    };
    return {
      {{BUFF_GET_COUNT_ENEMY}, points, happens},
      {{BUFF_HP_UNDER_GET, 50, 1, attackUp}, crossesMark, happens},
      {{BUFF_SUMMON_COUNT, 2}, [this] { return withSummons([](const Units& all) { return double(all.size()); }); }, plus(2)},
      {{BUFF_MYTH_PASSIVE_DEL}, [this] { return hasOwnPassive(); }, prevented, thessaId},
      {{BUFF_LITERATURE_PASSIVE_DEL}, [this] { return hasOwnPassive(); }, prevented, quillId},
    };
  }

  // Each family has five kinds, numbered in this order: attack, defence, hit points, attack speed, moving speed.
  std::vector<Trial> familyTrials() {
    std::vector<Trial> all;
    for (int i = 0; i < 5; ++i) {
      const Slot slot = std::array{Slot::ATK, Slot::DEF, Slot::HP, Slot::ATK_SPEED, Slot::MOVE_SPEED}[std::size_t(i)];
      const auto of = [i](BUFF_KIND first) { return BUFF_KIND(int(first) + i); };
      const auto after = [=, this](std::function<void()> event) {
        return [=, this] { event(); return stat(carrier, slot); };
      };
      const Measure ofSummon = [=, this] { return withSummons([&](const Units& made) { return stat(made.at(0), slot); }); };
      const Measure lostByFoe = [=, this] {
        const double before = stat(foe, slot);
        hit(foe, 1, carrier);
        return stat(foe, slot) / before;
      };
      const auto twoSteps = [this] {
        hub().buffmanager->addPassiveOneTarget(carrier, false, false);
        app->runFor(0.5f);
      };
      const auto joins = [this](int who) { return [=, this] { meet(who); }; };
      all.insert(all.end(), {
        {{of(BUFF_MYTH_ATK), 20}, own(slot), aFifthMore, BORRO},
        {{of(BUFF_LITERATURE_ATK), 20}, own(slot), aFifthMore, BASTION},
        {{of(BUFF_SUMMON_ATK), 20}, ofSummon, aFifthMore},
        {{of(BUFF_INCREASE_ATK), 10, 0, 0.2f}, after(twoSteps), aFifthMore, CORVIN},
        {{of(BUFF_GET_ATK_TEAM_MELEE), 20}, after(joins(marenId)), aFifthMore, CORVIN},
        {{of(BUFF_GET_ATK_TEAM_MISSILE), 20}, after(joins(tobinId)), aFifthMore, CORVIN},
        {{of(BUFF_HIT_DOWN_ATK), 20}, lostByFoe, {0.8, 0}, tobinId, CORVIN},
      });
      if (slot == Slot::HP) continue;  // in the families below, the kind for hit points heals
      all.insert(all.end(), {
        {{of(BUFF_DEATH_GET_ATK), 20}, after([this] { enemyFalls({}); }), aFifthMore, CORVIN},
        {{of(BUFF_KILL_GET_ATK), 20}, after([this] { enemyFalls(carrier); }), aFifthMore, CORVIN},
        {{of(BUFF_TEAM_DEATH_GET_ATK), 20}, after([this] { mateFalls(); }), aFifthMore, CORVIN},
      });
    }
    return all;
  }
  // clang-format on

  double stat(const GameObject& unit, Slot slot) const {
    const HeroBattleData* const other = &numbers(unit == foe ? carrier : foe);
    switch (slot) {
      case Slot::HP: return status(unit).GetBaseHP();
      case Slot::ATK: return numbers(unit).GetBaseATK(other);
      case Slot::DEF: return numbers(unit).GetBaseDEF(other);
      case Slot::ATK_SPEED: return numbers(unit).GetBaseATKSpeed();
      default: return numbers(unit).GetMovingSpeed();
    }
  }
  Measure own(Slot slot) {
    return [=, this] { return stat(carrier, slot); };
  }

  // Returns the damage of a hit, with the same random numbers each time.
  static double damage(const GameObject& attacker, const GameObject& victim, int skill) {
    seedRandom(1);
    bool isCritical = false;
    return numbers(attacker).GetLastDamage(victim, skill, isCritical);
  }
  static double gainOf(const GameObject& unit, const std::function<void()>& event) {
    const int half = status(unit).GetBaseHP() / 2;
    status(unit).SetHP(half);
    event();
    return status(unit).curHp - half;
  }

  // Returns whether the unit had this kind of buff. Removes all its active buffs, and waits until it stands.
  bool takeOff(const GameObject& unit, BUFF_KIND kind) {
    const bool wasThere = buffs(unit).getBuffExist(kind);
    for (const BuffPtr& buff : Buffs(buffs(unit).getActiveBuffs())) buffs(unit).removeActiveBuff(*buff);
    EXPECT_TRUE(playUntil([&] { return !actions(unit).IsPlayKnock(); }, 5));
    return wasThere;
  }
  Measure takes(BUFF_KIND kind, Unit::BUFF_SORT sort = Unit::BUFF_SORT::DEBUFF) {
    return [=, this] {
      put(carrier, {kind, 1, 0, 1, sort}, foe);
      return takeOff(carrier, kind);
    };
  }
  Measure inflicts(BUFF_KIND kind) {
    return [=, this] {
      hit(foe, 1, carrier);
      return takeOff(foe, kind);
    };
  }
  double whileFoeHas(BUFF_KIND kind, const Measure& measure) {
    put(foe, {kind});
    const double measured = measure();
    takeOff(foe, kind);
    return measured;
  }
  bool floorsFoe() {
    hit(foe, 1, carrier);
    app->frames(2);
    const bool isDown = actions(foe).isKnocked();
    takeOff(foe, BUFF_KNOCK_DOWN);
    return isDown;
  }
  double secondsDown() {
    actions(carrier).SendKnockDown(foe, 0);
    int frames = 0;
    do app->frame();
    while (actions(carrier).isKnocked() && ++frames < 10 * targetFrameRate());
    app->frames(2);
    return double(frames) / targetFrameRate();
  }
  bool isPulled() {
    ai(carrier).Warp(carrierPlace);
    actions(foe).pulling(carrier);
    app->runFor(1);
    return distance(carrier->position(), carrierPlace) > 1;
  }
  bool hasOwnPassive() const {
    return buffs(carrier).getBuffExist(status(carrier).herodata->GetPassiveSkill().Buff1->Kind);
  }

  double withSummons(const std::function<double(const Units&)>& look) {
    put(carrier, {BUFF_SUMMON, CORVIN, 1, 60, Unit::BUFF_SORT::BUFF, Unit::BUFF_POSITION::ATTACKER_RANDOM}, carrier);
    app->frames(2);
    Units summons;
    for (const Ref<StageAIHandler>& unit : findAll<StageAIHandler>())
      if (unit->summonOwner == carrier && !unit->status->isDie()) summons.push_back(unit->object());
    const double seen = look(summons);
    takeOff(carrier, BUFF_SUMMON);
    return seen;
  }

  // Places a unit. The heroes' slots are freed at once, so that any number of heroes can be placed.
  GameObject enter(int who, Team team, Vec3 position) {
    const GameObject unit = place(who, team, position, NO_AI, 40);
    factory().HeroManager->heros.clear();
    factory().HeroManager->heroStatus.clear();
    return unit;
  }
  // Adds a team mate and destroys it without a death, so that only its entrance is counted.
  void meet(int who) {
    destroy(enter(who, BLUE, {4, 0, 3}));
    app->frame();
  }
  void mateFalls() { kill(enter(marenId, BLUE, {4, 0, 11})); }
  void enemyFalls(const GameObject& killer) { kill(enter(blotId, RED, {20, 0, 11}), killer); }

  void run(const Trial& trial) {
    SCOPED_TRACE(nameOf(trial.buff.kind));
    carrier = enter(trial.carrier, BLUE, carrierPlace);
    foe = enter(trial.foe, RED, {14, 0, 7});
    for (const GameObject& unit : {carrier, foe}) status(unit).herodata->Regen = 0;

    const double without = trial.measure();
    const double expected = without * trial.change.times + trial.change.plus;
    const double leeway = std::abs(expected - without) * 0.1;  // because some values are cut to whole numbers
    EXPECT_TRUE(trial.change.times == 1 || without != 0) << "there is nothing to change";

    give(carrier, trial.buff);
    EXPECT_NEAR(trial.measure(), expected, leeway);

    hub().buffmanager->removePassiveBuff(carrier);
    buffs(carrier).addUnitBuff(false, false);
    EXPECT_NEAR(trial.measure(), without, leeway) << "afterwards";
    for (const GameObject& unit : {carrier, foe}) destroy(unit);
  }

  static constexpr Vec3 carrierPlace{9, 0, 7};
  GameObject carrier, foe;
};

}  // namespace

TEST_F(BuffKindsTest, BuffKindsChangeExpectedValuesOnly) {
  for (int number = 1; number < enumNamesBelow<BUFF_KIND>; ++number) {
    const auto kind = BUFF_KIND(number);
    if (!nameOf(kind).starts_with("BUFF_")) continue;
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
}

TEST_F(BuffTrialsTest, TriggeredBuffsActUntilRemoved) {
  for (const Trial& trial : trials()) run(trial);
}

TEST_F(BuffTrialsTest, DeathBuffsHealAndDamageOthers) {
  const GameObject mate = enter(marenId, BLUE, {4, 0, 3});
  foe = enter(CORVIN, RED, {10, 0, 7});
  const auto fall = [&](const Row& buff) {
    carrier = enter(tobinId, BLUE, carrierPlace);
    const auto row = std::make_shared<StageUnitScript>(*ai(carrier).unit);
    row->death_damage_range = 3;
    ai(carrier).unit = row;
    give(carrier, buff);
    kill(carrier);
  };
  for (const GameObject& unit : {mate, foe}) EXPECT_EQ(gainOf(unit, [&] { fall({BUFF_RATE_ATK}); }), 0);
  EXPECT_NEAR(gainOf(mate, [&] { fall({BUFF_DEATH_GIVE_HP, 10}); }), status(mate).GetBaseHP() / 10, 1);

  const double blast = gainOf(foe, [&] { fall({BUFF_DEATH_DAMAGE}); });
  EXPECT_LT(blast, 0);
  EXPECT_EQ(blast, -numbers(carrier).GetDeathDamage());
}

TEST_F(BuffTrialsTest, BuffKindsAreAllTested) {
  std::set<BUFF_KIND> tried{
      BUFF_DEATH_GIVE_HP,
      BUFF_DEATH_DAMAGE,  // these two are tested above
      BUFF_PULLING,
      BUFF_TARGET_RESET,
      BUFF_GET_COUNT_FIRST_ENEMY,  // these three are tested in buff_handler_test.cpp
      BUFF_CONQUEST_HIDDEN_APPEAR,
      BUFF_CONQUEST_SUPERMODE_APPEAR,  // these two do nothing by themselves
  };
  for (const Trial& trial : trials()) tried.insert(trial.buff.kind);
  for (int number = 1; number < enumNamesBelow<BUFF_KIND>; ++number) {
    const auto kind = BUFF_KIND(number);
    EXPECT_TRUE(!nameOf(kind).starts_with("BUFF_") || cases.contains(kind) || tried.contains(kind)) << nameOf(kind);
  }
}

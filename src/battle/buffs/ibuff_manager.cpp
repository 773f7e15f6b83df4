#include "battle/buffs/ibuff_manager.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/buff_manager.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/buffs/summon_buff.h"
#include "battle/commands/movement_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/config.h"
#include "battle/units/stage_animation_handler.h"
#include "core/base/mathfx.h"
#include "core/base/pool.h"
#include "data/tables/buff_kind.h"

namespace {

// What a kind does when it begins or ends, in addition to what all buffs do.
using Act = void (*)(IBuff& buff);
constexpr Act nothing = [](IBuff&) {};

template <Act begin, Act end = nothing>
class ActingBuff : public IBuff {
 public:
  void DoBegin() override {
    IBuff::DoBegin();
    begin(*this);
  }
  void DoEnd() override {
    IBuff::DoEnd();
    end(*this);
  }
};

// ---- Hindrances. Silence, and the chances to cause or resist a hindrance, need no class.

// Value is how far the unit slides, away from the attacker. A knockback of 0 has the usual distance.
using BuffKnockDown = ActingBuff<[](IBuff& b) {
  if (!b.aihandler->isSuperMonsterPart) b.anihandler->SendKnockDown(b.Attacker, b.Script->Value);
}>;
using BuffKnockBack = ActingBuff<[](IBuff& b) {
  if (!b.anihandler->IsSuperMonster()) b.anihandler->SendKnockBack(b.Attacker, b.Script->Value);
}>;

// Stops the unit. What the unit may still do depends on the kinds of its buffs.
using HoldingBuff = ActingBuff<[](IBuff& b) { b.anihandler->PlayDebuffMove(); }>;
class BuffStun : public HoldingBuff {};
class BuffSleep : public HoldingBuff {};  // ends with the first damage
class BuffDontMove : public HoldingBuff {};

// The unit runs from the attacker for the time that is left. After a knockdown, DoFearRun begins this again.
using BuffFear = ActingBuff<[](IBuff& b) { b.anihandler->playFear(b.removeTime, b.Attacker); }>;

// The unit must attack the attacker. When the buff ends, the unit turns to the last enemy whose provocation still
// holds, if any.
using BuffProvoke = ActingBuff<[](IBuff& b) { b.anihandler->playProvoke(b.removeTime, b.Attacker); },
                               [](IBuff& b) {
                                 if (b.anihandler->provokeTarget == b.Attacker && !b.buffhandler->getProvokeBuffExist())
                                   b.anihandler->playProvoke(0, b.buffhandler->lastProvoker());
                               }>;

// ---- Moves. Skills put most of these on their own caster.

// Charge at the target. BuffCharge hits the enemies in the way and pushes them aside, BuffCharge2 hits none, and
// BuffCollision2 hits only those where it stops.
using BuffCharge = ActingBuff<[](IBuff& b) { b.anihandler->chargeAttack(-1); }>;
using BuffCharge2 = ActingBuff<[](IBuff& b) { b.anihandler->chargeNoKnockBackAttack(); }>;
using BuffCollision2 = ActingBuff<[](IBuff& b) { b.anihandler->CollisionAttack(); }>;
using BuffCharge3 =
    ActingBuff<[](IBuff& b) { b.anihandler->chargeAttackFarEnemy(); }>;  // charges at the farthest enemy
using BuffCollision =
    ActingBuff<[](IBuff& b) { b.anihandler->chargeAttack(b.Script->Value); }>;  // straight ahead, Value units far

// Moves the unit to a free place up to Value away. At the end of its time, another buff hides the unit from enemies.
class BuffTeleport : public ActingBuff<[](IBuff& b) { b.anihandler->teleport(b.Script->Value); }> {
 public:
  void DoProcess() override {
    IBuff::DoProcess();
    if (removeTime <= 0 && !unitstatus->isDie()) buffhandler->addActiveBuff(Config::BUFF_ID_DONT_TARGET, nullptr);
  }
};
// The unit swaps places with the attacker.
using BuffPositionChange = ActingBuff<[](IBuff& b) {
  if (b.Attacker) Command::send(b.Attacker, commands::PlaceChange{b.Target});
}>;
// The hero leaves the field for a while.
using BuffHeroOut = ActingBuff<[](IBuff& b) { b.buffhandler->PlayHeroOut(b.Script->Timer); }>;

// BuffPulling drags all targets of the current skill to the unit, BuffPulling2 the farthest enemy.
using BuffPulling = ActingBuff<[](IBuff& b) {
  Units targets;
  if (const HeroSkill* skill = b.anihandler->GetCurrentSkill()) b.aihandler->getSkillTarget(*skill, targets, true);
  b.anihandler->pulling(targets);
}>;
using BuffPulling2 = ActingBuff<[](IBuff& b) { b.anihandler->pulling(b.aihandler->GetMostFarTarget()); }>;

// ---- Hiding, healing and damage. Immunity to buffs, drains, reflection and curses need no class: other code reads
// them.

// Enemies drop the unit as their target if it is hidden from them.
using BuffTargetReset = ActingBuff<[](IBuff& b) { b.buffhandler->RemoveTarget(); }>;
// Hides the unit from all enemies that don't have BUFF_HIDE_DETECT.
using BuffDontTarget = ActingBuff<[](IBuff& b) { b.buffhandler->RemoveTarget(); },
                                  [](IBuff& b) {
                                    for (const GameObject& enemy : enemiesOf(b.Target))
                                      if (StageAIHandler* ai = StageAIHandler::of(enemy)) ai->retargeting();
                                  }>;
// Heals Value percent of the maximum, once.
using BuffRegenHp = ActingBuff<[](IBuff& b) {
  const float rate = 100 + b.buffhandler->getBuffValue(Unit::BUFF_KIND::BUFF_REGEN_HP_RATE);
  b.anihandler->playRegenHPRate(b.Script->Value * rate / 100);
}>;
// With a chance of Value percent, a simple unit (Unit::isLowUnit) dies, and any other runs away in fear.
using BuffLowUnitDeath = ActingBuff<[](IBuff& b) { b.anihandler->PlayLowUnitDeath(b.Attacker, b.Script->Value); }>;
// Deals Value times the attacker's damage, after the seconds in the row's Timer.
using BuffTimeLimitDamage =
    ActingBuff<[](IBuff& b) { b.anihandler->doTimeLimitDamage(b.Attacker, b.Script->Value, b.Script->Timer); }>;

// Makes the unit immune to a kind of weather. The immunity is a flag, not a count: if the unit has two such buffs, the
// first to end clears it.
template <StageDataScript::ENV weather, bool isImmune>
void setImmune(IBuff& b) {
  b.buffhandler->SetEnviromentImmune(weather, isImmune);
}
template <StageDataScript::ENV weather>
using WeatherImmuneBuff = ActingBuff<setImmune<weather, true>, setImmune<weather, false>>;
using BuffHotImmune = WeatherImmuneBuff<StageDataScript::HOT>;
using BuffRainImmune = WeatherImmuneBuff<StageDataScript::RAIN>;
using BuffSnowImmune = WeatherImmuneBuff<StageDataScript::SNOW>;
using BuffFogImmune = WeatherImmuneBuff<StageDataScript::FOG>;
using BuffDustImmune = WeatherImmuneBuff<StageDataScript::DUST>;
using BuffMagneticImmune = WeatherImmuneBuff<StageDataScript::MAGNETIC>;
using BuffEnvImmune = WeatherImmuneBuff<StageDataScript::ALL>;

// ---- Size, passive buffs and revival

// The unit grows by Value, a fraction of its size.
using BuffBodyChange =
    ActingBuff<[](IBuff& b) { b.anihandler->bodyChange(); }, [](IBuff& b) { b.anihandler->bodyChange(); }>;

// If the unit is of that race, it loses its passive buffs, except those of mods and of the party, and gets no new ones.
// They come back afterwards, unless the buff ends because the unit has died: the dead give their team nothing.
template <Unit::RACE race>
void losePassives(IBuff& b) {
  b.buffhandler->removeRaceAllPassiveBuff(race);
}
void regainPassives(IBuff& b) {
  if (b.unitstatus->isDie()) return;
  b.buffhandler->addUnitBuff(false, false);
  if (const auto hub = battle::hub(); hub && hub->buffmanager)
    hub->buffmanager->givePassiveBuffs(b.Target, false, false);
}
using BuffHistoryPassiveDel = ActingBuff<losePassives<Unit::RACE::HISTORY>, regainPassives>;
using BuffMythPassiveDel = ActingBuff<losePassives<Unit::RACE::MYTHOLOGY>, regainPassives>;
using BuffLiteraturePassiveDel = ActingBuff<losePassives<Unit::RACE::LITERATURE>, regainPassives>;

// BuffRevival revives the unit with Value percent of its hit points, BuffSupportRevival revives a team mate.
// BuffHpUnderGet adds another buff when the hit points fall to Value percent.
using BuffRevival = ActingBuff<[](IBuff& b) { b.buffhandler->AddRevival(b); }>;
using BuffSupportRevival = ActingBuff<[](IBuff& b) { b.buffhandler->AddSupportRevival(b); }>;
using BuffHpUnderGet = ActingBuff<[](IBuff& b) { b.buffhandler->AddHPUnderGet(b); }>;

// ---- Battle points

using BuffCount = ActingBuff<[](IBuff& b) { b.anihandler->ChangeMaxBattlePoint(); }>;  // its skills cost Value more
using BuffCountMax = ActingBuff<[](IBuff& b) { b.anihandler->playCountMax(); }>;
using BuffCountReset = ActingBuff<[](IBuff& b) { b.anihandler->playCountReset(); }>;

// Does nothing by itself: other code checks for its kind. It shows no effect and never runs out.
class MarkingBuff : public IBuff {
 public:
  void DoBegin() override {}
  void DoProcess() override {}
  void DoEnd() override {}
};
class BuffGetCountEnemy : public MarkingBuff {};       // the unit gets a point for each skill that an enemy begins
class BuffGetCountFirstEnemy : public MarkingBuff {};  // the unit enters the battle with its skills ready

// With a chance of Value percent, the unit attacks Value2 times in a row.
using BuffChanceNormalAtk =
    ActingBuff<[](IBuff& b) { b.buffhandler->chanceAtkCount = Mathfx::ROUND(b.Script->Value2); },
               [](IBuff& b) { b.buffhandler->chanceAtkCount = 1; }>;

// ---- Conditional buffs (see condition_buff_manager.h). Kinds without a class take effect when their family is next
// updated.

// Gives its Value for each enemy, and makes the unit count them at once.
using PerEnemyBuff = ActingBuff<[](IBuff& b) {
  if (const auto conditions = b.Target->get<ConditionBuffManager>()) conditions->SetConditionB();
}>;
class BuffGetHpEnemy : public PerEnemyBuff {};
class BuffGetAtkEnemy : public PerEnemyBuff {};
class BuffGetDefEnemy : public PerEnemyBuff {};
class BuffGetAtkSpeedEnemy : public PerEnemyBuff {};
class BuffGetMoveSpeedEnemy : public PerEnemyBuff {};

// Gives its Value for each death or kill. When the buff ends, that count falls by one.
template <auto countDown, ConditionBuffManager::Slot slot>
void forgetOne(IBuff& b) {
  if (const auto conditions = b.Target->get<ConditionBuffManager>()) (*conditions.*countDown)(slot);
}
template <auto countDown, ConditionBuffManager::Slot slot>
using CountingBuff = ActingBuff<nothing, forgetOne<countDown, slot>>;
using BuffDeathGetAtk = CountingBuff<&ConditionBuffManager::DecConditionGCount, ConditionBuffManager::ATK>;
using BuffDeathGetDef = CountingBuff<&ConditionBuffManager::DecConditionGCount, ConditionBuffManager::DEF>;
using BuffDeathGetAtkSpeed = CountingBuff<&ConditionBuffManager::DecConditionGCount, ConditionBuffManager::ATK_SPEED>;
using BuffDeathGetMoveSpeed = CountingBuff<&ConditionBuffManager::DecConditionGCount, ConditionBuffManager::MOVE_SPEED>;
using BuffKillGetAtk = CountingBuff<&ConditionBuffManager::DecConditionHCount, ConditionBuffManager::ATK>;
using BuffKillGetDef = CountingBuff<&ConditionBuffManager::DecConditionHCount, ConditionBuffManager::DEF>;
using BuffKillGetAtkSpeed = CountingBuff<&ConditionBuffManager::DecConditionHCount, ConditionBuffManager::ATK_SPEED>;
using BuffKillGetMoveSpeed = CountingBuff<&ConditionBuffManager::DecConditionHCount, ConditionBuffManager::MOVE_SPEED>;
using BuffTeamDeathGetAtk = CountingBuff<&ConditionBuffManager::DecConditionJCount, ConditionBuffManager::ATK>;
using BuffTeamDeathGetDef = CountingBuff<&ConditionBuffManager::DecConditionJCount, ConditionBuffManager::DEF>;
using BuffTeamDeathGetAtkSpeed =
    CountingBuff<&ConditionBuffManager::DecConditionJCount, ConditionBuffManager::ATK_SPEED>;
using BuffTeamDeathGetMoveSpeed =
    CountingBuff<&ConditionBuffManager::DecConditionJCount, ConditionBuffManager::MOVE_SPEED>;

template <class Kind>
class Pooled final : public Kind {
 public:
  static Pool<Pooled>& pool() {
    static Pool<Pooled> free;
    return free;
  }
  void Delete() override { pool().DELETE(std::static_pointer_cast<Pooled>(this->shared_from_this())); }
};

template <class Kind>
BuffPtr take() {
  return Pooled<Kind>::pool().NEW();
}

}  // namespace

BuffPtr IBuffManager::InitIBuff(const BuffScript& script) {
  using enum Unit::BUFF_KIND;
  // clang-format off
  switch (script.Kind) {
    case BUFF_KNOCK_DOWN:                return take<BuffKnockDown>();
    case BUFF_KNOCK_BACK:                return take<BuffKnockBack>();
    case BUFF_STUN:                      return take<BuffStun>();
    case BUFF_SLEEP:                     return take<BuffSleep>();
    case BUFF_DONT_MOVE:                 return take<BuffDontMove>();
    case BUFF_FEAR:                      return take<BuffFear>();
    case BUFF_PROVOKE:                   return take<BuffProvoke>();

    case BUFF_CHARGE:                    return take<BuffCharge>();
    case BUFF_CHARGE2:                   return take<BuffCharge2>();
    case BUFF_CHARGE3:                   return take<BuffCharge3>();
    case BUFF_COLLISION:                 return take<BuffCollision>();
    case BUFF_COLLISION2:                return take<BuffCollision2>();
    case BUFF_TELEPORT:                  return take<BuffTeleport>();
    case BUFF_POSITION_CHANGE:           return take<BuffPositionChange>();
    case BUFF_HERO_OUT:                  return take<BuffHeroOut>();
    case BUFF_PULLING:                   return take<BuffPulling>();
    case BUFF_PULLING2:                  return take<BuffPulling2>();

    case BUFF_TARGET_RESET:              return take<BuffTargetReset>();
    case BUFF_DONT_TARGET:               return take<BuffDontTarget>();
    case BUFF_REGEN_HP:                  return take<BuffRegenHp>();
    case BUFF_LOW_UNIT_DEATH:            return take<BuffLowUnitDeath>();
    case BUFF_TIME_LIMIT_DAMAGE:         return take<BuffTimeLimitDamage>();
    case BUFF_HOT_IMMUNE:                return take<BuffHotImmune>();
    case BUFF_RAIN_IMMUNE:               return take<BuffRainImmune>();
    case BUFF_SNOW_IMMUNE:               return take<BuffSnowImmune>();
    case BUFF_COLD_IMMUNE:               return take<BuffFogImmune>();
    case BUFF_GRAVITY_IMMUNE:            return take<BuffDustImmune>();
    case BUFF_MAGNETIC_IMMUNE:           return take<BuffMagneticImmune>();
    case BUFF_ENV_IMMUNE:                return take<BuffEnvImmune>();

    case BUFF_GET_HP_ENEMY:              return take<BuffGetHpEnemy>();
    case BUFF_GET_ATK_ENEMY:             return take<BuffGetAtkEnemy>();
    case BUFF_GET_DEF_ENEMY:             return take<BuffGetDefEnemy>();
    case BUFF_GET_ATK_SPEED_ENEMY:       return take<BuffGetAtkSpeedEnemy>();
    case BUFF_GET_MOVE_SPEED_ENEMY:      return take<BuffGetMoveSpeedEnemy>();
    case BUFF_DEATH_GET_ATK:             return take<BuffDeathGetAtk>();
    case BUFF_DEATH_GET_DEF:             return take<BuffDeathGetDef>();
    case BUFF_DEATH_GET_ATK_SPEED:       return take<BuffDeathGetAtkSpeed>();
    case BUFF_DEATH_GET_MOVE_SPEED:      return take<BuffDeathGetMoveSpeed>();
    case BUFF_KILL_GET_ATK:              return take<BuffKillGetAtk>();
    case BUFF_KILL_GET_DEF:              return take<BuffKillGetDef>();
    case BUFF_KILL_GET_ATK_SPEED:        return take<BuffKillGetAtkSpeed>();
    case BUFF_KILL_GET_MOVE_SPEED:       return take<BuffKillGetMoveSpeed>();
    case BUFF_TEAM_DEATH_GET_ATK:        return take<BuffTeamDeathGetAtk>();
    case BUFF_TEAM_DEATH_GET_DEF:        return take<BuffTeamDeathGetDef>();
    case BUFF_TEAM_DEATH_GET_ATK_SPEED:  return take<BuffTeamDeathGetAtkSpeed>();
    case BUFF_TEAM_DEATH_GET_MOVE_SPEED: return take<BuffTeamDeathGetMoveSpeed>();

    case BUFF_COUNT:                     return take<BuffCount>();
    case BUFF_COUNT_MAX:                 return take<BuffCountMax>();
    case BUFF_COUNT_RESET:               return take<BuffCountReset>();
    case BUFF_GET_COUNT_ENEMY:           return take<BuffGetCountEnemy>();
    case BUFF_GET_COUNT_FIRST_ENEMY:     return take<BuffGetCountFirstEnemy>();
    case BUFF_CHANCE_NORMAL_ATK:         return take<BuffChanceNormalAtk>();

    case BUFF_SUMMON:                    return take<BuffSummon>();
    case BUFF_BODY_CHANGE:               return take<BuffBodyChange>();
    case BUFF_HISTORY_PASSIVE_DEL:       return take<BuffHistoryPassiveDel>();
    case BUFF_MYTH_PASSIVE_DEL:          return take<BuffMythPassiveDel>();
    case BUFF_LITERATURE_PASSIVE_DEL:    return take<BuffLiteraturePassiveDel>();
    case BUFF_REVIVAL:                   return take<BuffRevival>();
    case BUFF_SUPPORT_REVIVAL:           return take<BuffSupportRevival>();
    case BUFF_HP_UNDER_GET:              return take<BuffHpUnderGet>();

    default:                             return take<IBuff>();
  }
  // clang-format on
}

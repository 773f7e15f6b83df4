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

namespace {

// What a kind does beside what all buffs do, as it begins and as it ends.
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

// ---- Hindrances. The chances to cause and to withstand them, and silence, are plain buffs.

// Value is how far it falls, away from the attacker; or slides.
using BuffKnockDown = ActingBuff<[](IBuff& b) {
  if (!b.aihandler->isSuperMonsterPart) b.anihandler->SendKnockDown(b.Attacker, b.Script->Value);
}>;
using BuffKnockBack = ActingBuff<[](IBuff& b) {
  if (!b.anihandler->IsSuperMonster()) b.anihandler->SendKnockBack(b.Attacker, b.Script->Value);
}>;

// It stops where it stands. What it may still do, the unit reads from the kinds that it carries.
using HoldingBuff = ActingBuff<[](IBuff& b) { b.anihandler->PlayDebuffMove(); }>;
class BuffStun : public HoldingBuff {};
class BuffSleep : public HoldingBuff {};  // until the first damage
class BuffDontMove : public HoldingBuff {};

// It runs from the attacker for the time that is left; after a fall this begins again.
using BuffFear = ActingBuff<[](IBuff& b) { b.anihandler->playFear(b.removeTime, b.Attacker); }>;

// It must attack the attacker. In the end it is free, unless another or the same has provoked it anew: an older one may
// still hold when the newer's giver falls.
using BuffProvoke = ActingBuff<[](IBuff& b) { b.anihandler->playProvoke(b.removeTime, b.Attacker); },
                               [](IBuff& b) {
                                 if (b.anihandler->provokeTarget == b.Attacker && !b.buffhandler->getProvokeBuffExist())
                                   b.anihandler->playProvoke(0, b.buffhandler->lastProvoker());
                               }>;

// ---- Moves. Most are what a skill puts on its own caster.

// At its target: pushing aside whoever is in the way, or harming nobody, or ramming those where it stops.
using BuffCharge = ActingBuff<[](IBuff& b) { b.anihandler->chargeAttack(-1); }>;
using BuffCharge2 = ActingBuff<[](IBuff& b) { b.anihandler->chargeNoKnockBackAttack(); }>;
using BuffCollision2 = ActingBuff<[](IBuff& b) { b.anihandler->CollisionAttack(); }>;
using BuffCharge3 = ActingBuff<[](IBuff& b) { b.anihandler->chargeAttackFarEnemy(); }>;  // at the farthest enemy
using BuffCollision =
    ActingBuff<[](IBuff& b) { b.anihandler->chargeAttack(b.Script->Value); }>;  // so far straight ahead

// To a free place up to Value away. When its time is up it leaves another buff behind.
class BuffTeleport : public ActingBuff<[](IBuff& b) { b.anihandler->teleport(b.Script->Value); }> {
 public:
  void DoProcess() override {
    IBuff::DoProcess();
    if (removeTime <= 0 && !unitstatus->isDie()) buffhandler->addActiveBuff(Config::BUFF_ID_DONT_TARGET, nullptr);
  }
};
// It changes places with the attacker.
using BuffPositionChange = ActingBuff<[](IBuff& b) {
  if (b.Attacker) Command::send(b.Attacker, commands::PlaceChange{b.Target});
}>;
using BuffHeroOut = ActingBuff<[](IBuff& b) { b.buffhandler->PlayHeroOut(b.Script->Timer); }>;  // leaves the field

// It drags all targets of its skill to itself, or the enemy that is farthest away.
using BuffPulling = ActingBuff<[](IBuff& b) {
  Units targets;
  if (const HeroSkill* skill = b.anihandler->GetCurrentSkill()) b.aihandler->getSkillTarget(*skill, targets, true);
  b.anihandler->pulling(targets);
}>;
using BuffPulling2 = ActingBuff<[](IBuff& b) { b.anihandler->pulling(b.aihandler->GetMostFarTarget()); }>;

// ---- Hiding, healing and damage. Immunities, drains, reflection and curses are plain buffs, which the hit or the heal
// asks for.

using BuffTargetReset = ActingBuff<[](IBuff& b) { b.buffhandler->RemoveTarget(); }>;  // enemies let go of the hidden
// It is hidden from enemies that have no eye for it.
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
// With a chance of Value percent a low unit dies of despair, and any other is frightened.
using BuffLowUnitDeath = ActingBuff<[](IBuff& b) { b.anihandler->PlayLowUnitDeath(b.Attacker, b.Script->Value); }>;
// Value times the attacker's damage, after the row's Timer.
using BuffTimeLimitDamage =
    ActingBuff<[](IBuff& b) { b.anihandler->doTimeLimitDamage(b.Attacker, b.Script->Value, b.Script->Timer); }>;

// The weather doesn't touch it. A switch, not a count: of two alike, the first that ends takes it away.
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

// ---- What a unit is

// It grows by Value, a fraction of its size.
using BuffBodyChange =
    ActingBuff<[](IBuff& b) { b.anihandler->bodyChange(); }, [](IBuff& b) { b.anihandler->bodyChange(); }>;

// A unit of that race loses the passive buffs of skills, and takes no new ones. Its own come back afterwards; but this
// also ends with a death, and the dead give their team nothing.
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

// With Value percent of its hit points it rises again, or a team mate does, or gets another buff when it falls below.
using BuffRevival = ActingBuff<[](IBuff& b) { b.buffhandler->AddRevival(b); }>;
using BuffSupportRevival = ActingBuff<[](IBuff& b) { b.buffhandler->AddSupportRevival(b); }>;
using BuffHpUnderGet = ActingBuff<[](IBuff& b) { b.buffhandler->AddHPUnderGet(b); }>;

// ---- Battle points

using BuffCount = ActingBuff<[](IBuff& b) { b.anihandler->ChangeMaxBattlePoint(); }>;  // its skills cost Value more
using BuffCountMax = ActingBuff<[](IBuff& b) { b.anihandler->playCountMax(); }>;
using BuffCountReset = ActingBuff<[](IBuff& b) { b.anihandler->playCountReset(); }>;

// Only a mark, for the skills to ask for: it shows nothing and never runs out.
class MarkingBuff : public IBuff {
 public:
  void DoBegin() override {}
  void DoProcess() override {}
  void DoEnd() override {}
};
class BuffGetCountEnemy : public MarkingBuff {};       // a point for each skill that an enemy begins
class BuffGetCountFirstEnemy : public MarkingBuff {};  // it comes into the battle with its skills ready

// With a chance of Value percent it strikes Value2 times in a row.
using BuffChanceNormalAtk =
    ActingBuff<[](IBuff& b) { b.buffhandler->chanceAtkCount = Mathfx::ROUND(b.Script->Value2); },
               [](IBuff& b) { b.buffhandler->chanceAtkCount = 1; }>;

// ---- Conditional buffs. The others of these families wait until their family is worked out the next time.

// Gives its Value for each enemy, and counts them at once.
using PerEnemyBuff = ActingBuff<[](IBuff& b) {
  if (const auto conditions = b.Target->get<ConditionBuffManager>()) conditions->SetConditionB();
}>;
class BuffGetHpEnemy : public PerEnemyBuff {};
class BuffGetAtkEnemy : public PerEnemyBuff {};
class BuffGetDefEnemy : public PerEnemyBuff {};
class BuffGetAtkSpeedEnemy : public PerEnemyBuff {};
class BuffGetMoveSpeedEnemy : public PerEnemyBuff {};

// Gives its Value for each death or kill, and takes one of them along when it ends.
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

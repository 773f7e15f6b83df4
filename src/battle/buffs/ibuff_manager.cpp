#include "battle/buffs/ibuff_manager.h"

#include "battle/buffs/kinds/combat_buffs.h"
#include "battle/buffs/kinds/condition_buffs.h"
#include "battle/buffs/kinds/control_buffs.h"
#include "battle/buffs/kinds/gauge_buffs.h"
#include "battle/buffs/kinds/movement_buffs.h"
#include "battle/buffs/kinds/nature_buffs.h"
#include "battle/buffs/kinds/summon_buff.h"
#include "core/base/pool.h"

namespace {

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

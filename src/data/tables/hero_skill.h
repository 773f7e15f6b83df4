// A skill of a unit. Each row of the table "unit" has eight of them.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/unit.h"

class BuffScript;

class HeroSkill {
 public:
  enum class SORT {
    ACTIVE = 0,
    PASSIVE = 1,  // its buffs are there from the unit's creation on
    PASSIVE_RANGE = 2,
    // Together with heroes of that race.
    ACTIVE_JOIN_HISTORY_HERO = 5,
    ACTIVE_JOIN_MYTHOLOGY_HERO = 6,
    ACTIVE_JOIN_LITERATURE_HERO = 7,
    ACTIVE_FIXED_DAMAGE = 8,
    ACTIVE_TIMER_AUTO = 9,  // every so many seconds, by itself
  };
  enum class TARGET {
    NONE = -1,
    ENEMY = 0,
    SELF = 1,
    TEAM = 2,
    SELF_AND_TEAM = 3,
    TEAM_LOW_HP = 4,            // the weakest friend
    TEAM_LOW_HP_ENEMY_ONE = 5,  // one of those who attack that friend
    TEAM_LOW_HP_ENEMY_ALL = 6,
  };
  enum class TYPE { NONE = -1, NORMAL = 0, LINE = 1, FAN = 2, CIRCLE = 3 };
  enum class MOVING { DONT_MOVE = 0, MOVE_MELEE = 1, MOVE_RANGE = 2 };

  std::string SkillName;
  SORT Sort = SORT::ACTIVE;
  std::vector<std::string> LinkUnits{"0"};  // ids of the units that join in; "0": none
  MOVING Moving = MOVING::DONT_MOVE;        // where the caster goes first
  float Loop = 0;                           // how often its clip plays; 0: once
  TARGET Target = TARGET::NONE;
  TYPE Type = TYPE::NONE;
  float Value1 = 0;                   // LINE: width; FAN: angle in degrees; CIRCLE: radius
  float Value2 = 0;                   // how far it reaches, CIRCLE aside
  int BattlePoint = 0;                // what it costs; for a skill with a timer, its seconds
  int HitKind = 0;                    // which sound and mark its hits make
  TableRow<BuffScript> Buff1, Buff2;  // for the targets
  TableRow<BuffScript> MyBuff;        // for the caster
  int Damage = 0;

  // Which columns a group has: those of the passive skill and of the chain attack leave some out.
  enum class GROUP { FULL, PASSIVE, CHAIN };
  // All columns behind the name.
  void InitSkill(Cells& row, GROUP group);

  bool isActiveSkill() const;
  bool isAutoActiveSkill() const { return isActiveSkill(); }
  bool isCreateHeroPassiveSkill() const { return Sort == SORT::PASSIVE; }
  bool isJoinSkill() const;
  bool isJoinSkillAdd(Unit::RACE race) const;
  bool IsAutoSkill() const { return Sort == SORT::ACTIVE_TIMER_AUTO; }
  bool IsEnemyTarget() const;
  bool IsTargetNoRangeCheck() const;
  bool IsLoopSkill() const { return Loop > 0; }
  bool IsChargeOrCollisionSkill() const;
  float GetSkillRangeDistance() const { return Type == TYPE::CIRCLE ? Value1 : Value2; }

  std::string GetSkillNameWithBattlePoint() const;  // "Anvil Drop (5)"
  std::string GetSkillDesc(int rank) const;
};

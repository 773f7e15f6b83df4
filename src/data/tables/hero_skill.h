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
    PASSIVE = 1,  // its buffs are active as soon as the unit starts to fight
    PASSIVE_RANGE = 2,
    // Also used automatically when a friend of that race uses a skill on enemies.
    ACTIVE_JOIN_HISTORY_HERO = 5,
    ACTIVE_JOIN_MYTHOLOGY_HERO = 6,
    ACTIVE_JOIN_LITERATURE_HERO = 7,
    ACTIVE_FIXED_DAMAGE = 8,
    ACTIVE_TIMER_AUTO = 9,  // used automatically at regular intervals
  };
  enum class TARGET {
    NONE = -1,
    ENEMY = 0,
    SELF = 1,
    TEAM = 2,
    SELF_AND_TEAM = 3,
    TEAM_LOW_HP = 4,            // the friend with the smallest share of hit points left; the caster only if it is alone
    TEAM_LOW_HP_ENEMY_ONE = 5,  // one of the enemies that attack the weakest of the friends under attack
    TEAM_LOW_HP_ENEMY_ALL = 6,
  };
  enum class TYPE { NONE = -1, NORMAL = 0, LINE = 1, FAN = 2, CIRCLE = 3 };
  enum class MOVING { DONT_MOVE = 0, MOVE_MELEE = 1, MOVE_RANGE = 2 };

  std::string SkillName;
  SORT Sort = SORT::ACTIVE;
  // For join skills: ids of friends. If one of them has triggered the skill, its buffs last twice as long. "0": none.
  std::vector<std::string> LinkUnits{"0"};
  MOVING Moving = MOVING::DONT_MOVE;  // unused
  float Loop = 0;                     // how many times its clip is played; 0: once
  TARGET Target = TARGET::NONE;
  TYPE Type = TYPE::NONE;
  float Value1 = 0;                   // LINE: width; FAN: angle in degrees; CIRCLE: radius
  float Value2 = 0;                   // range; unused for CIRCLE
  int BattlePoint = 0;                // cost in battle points; for ACTIVE_TIMER_AUTO the interval in seconds
  int HitKind = 0;                    // selects the sound of a hit
  TableRow<BuffScript> Buff1, Buff2;  // for the targets
  TableRow<BuffScript> MyBuff;        // for the caster
  int Damage = 0;

  // The passive skill and the chain attack lack some of the columns.
  enum class GROUP { FULL, PASSIVE, CHAIN };
  // Reads all columns after the name.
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

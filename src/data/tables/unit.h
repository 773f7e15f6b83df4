// Enumerations for units, which the tables and the battle share, and properties of the kinds of units.
#pragma once

#include <string>

class Unit {
 public:
  enum class KIND {
    NONE = 0,
    HERO = 1,
    MOB = 2,
    MIDDLEBOSS = 3,
    BOSS = 4,
    OBJECT_DONTDESTROY = 5,
    OBJECT_DESTROY = 6,
    HUNTER = 7,
    SUPERMONSTER = 8,
    SUPERMONSTER_PARTS = 9,
    NPC = 10,
    INTERACTION = 11,
  };
  enum class RACE { INVALID = -1, ALL = 0, HISTORY = 1, MYTHOLOGY = 2, LITERATURE = 3 };
  enum class SEX { NONE = 0, MAN = 1, WOMAN = 2 };
  enum class FEATURE { ALL = 0, ATTACK = 1, DEFENCE = 2, BALANCE = 3, RECOVERY = 4, BUFF = 5, DEBUFF = 6, DISPEL = 7 };
  enum class HERO_ATK_TYPE { MELEE = 0, RANGE = 1, MELEE_SEQUENCE = 2, RANGE_SEQUENCE = 3 };
  enum class DEFENCE_KIND { MISS = 0, LEATHER_CLOTH = 1, IRON = 2, GHOST = 3 };
  enum class BOMB { NOT_AVAILABLE = 0, AVAILABLE = 1 };
  // A hero's place in a chain attack of three.
  enum class CHAIN_KIND { NONE = 0, FIRST = 1, SECOND = 2, FINISH = 3 };
  // The effect to which a unit is immune.
  enum class RESISTANCE {
    NONE = 0,
    PROVOKE = 1,
    STUN = 2,
    FEAR = 3,
    SLEEP = 4,
    SILENCE = 5,
    DONT_MOVE = 6,
    PULLING = 7,
    KNOCK_BACK = 8,
  };

  enum class BUFF_SORT { BUFF = 0, DEBUFF = 1, DEBUFF_SP = 2 };
  // Where summoned units appear.
  enum class BUFF_POSITION { TARGET_RANDOM = 0, ATTACKER_RANDOM = 1, TARGET = 2 };
  enum class BUFF_KIND : int;  // its values are in buff_kind.h

  static bool isAttackableKind(KIND kind);
  static bool isMobKind(KIND kind);
  static bool isMovableKind(KIND kind);
  static bool hasAI(KIND kind);
  static bool isObject(KIND kind);
  static bool isObjectDestroyKind(KIND kind);
  static bool hasSkill3And4(KIND kind);
  // Whether it is a simple unit, which some buffs knock down or kill at once.
  static bool isLowUnit(KIND kind);
  static bool isChainAttackTarget(KIND kind);
  // Whether it is a hero or an NPC. Only these are affected by the weather and by buffs for races.
  static bool isHeroDirectionKind(KIND kind);

  static bool IsResistanceBuff(RESISTANCE resistance, BUFF_KIND kind);
};

// `engine::nameOf` knows the names only where buff_kind.h is included.
std::string nameOf(Unit::BUFF_KIND kind);

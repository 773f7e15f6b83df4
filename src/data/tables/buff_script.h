// The buffs that units can get, for example by skills, mods or the cards of the defence. Their kinds are described at
// Unit::BUFF_KIND.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/unit.h"

class BuffScript : public Table<BuffScript> {
 public:
  // The group of a buff. The inventory lists a mod in the group of its first buff.
  enum DIVISION : int { NONE = 0, ATTACK = 1, DEFENCE = 2, RECOVERY = 3, SPEED = 4, HIT = 5, CONDITION = 6, MAX = 7 };

  int ID = 0;
  Unit::BUFF_SORT Sort = Unit::BUFF_SORT::BUFF;
  Unit::BUFF_KIND Kind{};
  DIVISION Division = NONE;
  float Value = 0;
  float Value2 = 0;
  float Timer = 0;  // seconds; for BUFF_HP_UNDER_GET the id of the buff that it adds
  Unit::BUFF_POSITION Position = Unit::BUFF_POSITION::TARGET_RANDOM;
  std::string Effect1, Effect2;  // names of effects on the unit, "0" for none
  int EffectLoop = 0;            // if not 0, the effects last as long as the buff

  static std::vector<int> GET_KEY_ALL();

  std::string BuffToString() const;
  bool IsDebuff() const { return Sort != Unit::BUFF_SORT::BUFF; }
  // Whether it removes the passive buffs of a race.
  bool IsPassiveDelBuff() const;
  // Whether this passive buff ends when the hero that gives it is swapped out. This is so for most kinds whose value
  // changes during a battle.
  bool IsExceptionPassiveBuff() const;

  void read(Cells& row);
};

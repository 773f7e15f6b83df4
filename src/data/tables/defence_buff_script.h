// The cards from which the player picks one between two rounds of the defence. Card 0 stands for taking none.
#pragma once

#include <string>

#include "core/tables/table.h"
#include "data/tables/buff_script.h"

class DefenceBuffScript : public Table<DefenceBuffScript> {
 public:
  // The place on the table where a card can lie.
  enum Sort : int { RECOVERY = 0, ATTACK = 1, DEFENCE = 2, SPECIAL = 3, NONE = 9 };
  // Who gets its buffs: all heroes, or the one with the most or least of something.
  enum Target : int {
    ALL = 0,
    HP_LOW = 1,
    HP_HIGH = 2,
    ATK_HIGH = 3,
    ATK_LOW = 4,
    DEF_HIGH = 5,
    DEF_LOW = 6,
    ATK_SPEED_HIGH = 7,
    ATK_SPEED_LOW = 8,
    MOVE_SPEED_HIGH = 9,
    MOVE_SPEED_LOW = 10,
    ATK_ATK_SPEED_HIGH = 11,
    HP_DEF_HIGH = 12,
    LAST_DEATH = 13,  // whoever fell last stands up again
    CRITICAL_RATE_HIGH = 14,
  };
  enum Type : int { ONCE = 0, UNTIL_NEXT_ROUND = 1 };

  int id = 0;
  std::string name;
  std::string desc;
  Sort sort = NONE;
  int point = 0;  // its price
  Target target = ALL;
  Type type = ONCE;
  TableRow<BuffScript> buff1, buff2, buff3;  // may be none

  // One of those that can lie there; none when there are none. Some need a fallen hero, who is called back.
  static TableRow<DefenceBuffScript> GET_SORT_RANDOM(int sort, bool hasSomebodyFallen = false);
  // The card that gives a buff.
  static TableRow<DefenceBuffScript> GET_DEFENCE_BUFF(int buff_id);
  static bool IS_DEFENCE_BUFF(int buff_id) { return GET_DEFENCE_BUFF(buff_id) != nullptr; }

  void read(Cells& row);
};

// The cards of which the player chooses one between two rounds of the defence. Card 0 means that none is taken.
#pragma once

#include <string>

#include "core/tables/table.h"
#include "data/tables/buff_script.h"

class DefenceBuffScript : public Table<DefenceBuffScript> {
 public:
  // The player is offered one random card of each sort, except NONE.
  enum Sort : int { RECOVERY = 0, ATTACK = 1, DEFENCE = 2, SPECIAL = 3, NONE = 9 };
  // The heroes that get the buffs: all, or the one with the highest or lowest value.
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
    LAST_DEATH = 13,  // revives the hero that fell last
    CRITICAL_RATE_HIGH = 14,
  };
  enum Type : int { ONCE = 0, UNTIL_NEXT_ROUND = 1 };

  int id = 0;
  std::string name;
  std::string desc;
  Sort sort = NONE;
  int point = 0;  // price of the card, see DefenceManager::buffPoint
  Target target = ALL;
  Type type = ONCE;
  TableRow<BuffScript> buff1, buff2, buff3;  // may be nullptr

  // Returns a random card of this sort; nullptr if there is none. Cards that revive a hero are only included if one has
  // fallen.
  static TableRow<DefenceBuffScript> GET_SORT_RANDOM(int sort, bool hasSomebodyFallen = false);
  // Returns the card that contains the buff; nullptr if there is none.
  static TableRow<DefenceBuffScript> GET_DEFENCE_BUFF(int buff_id);
  static bool IS_DEFENCE_BUFF(int buff_id) { return GET_DEFENCE_BUFF(buff_id) != nullptr; }

  void read(Cells& row);
};

// A loss of hit points: the record of commandDoDamageEvent.
#pragma once

#include "battle/commands/record.h"
#include "core/base/game_object.h"

struct HitEvent {
  GameObject attacker{};  // may be none
  int damage = 0;
  commands::Digit critical = false;
  // It counts in the COMMON_ statistics, all others in the SKILL_ ones: so the server reads a battle log.
  commands::Digit skill = false;
  commands::Digit secondary = false;  // a reflection, a curse or the like: nobody drains or reflects it
  commands::Digit knocked = false;    // these two choose the look of the number
  commands::Digit chain = false;
};

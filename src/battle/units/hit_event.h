// A loss of hit points, as the command commandDoDamageEvent carries it.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"

class CommandParameters;

struct HitEvent {
  GameObject attacker{};  // may be none
  int damage = 0;
  bool critical = false;
  bool skill = false;      // counts in the COMMON_ statistics, all others in the SKILL_ ones: so the server reads a log
  bool secondary = false;  // a reflection, a curse or the like: its victim neither drains nor reflects it
  bool knocked = false;    // these two choose the look of the number
  bool chain = false;

  static HitEvent read(const CommandParameters& p);
  CommandParameters parameters() const;
};

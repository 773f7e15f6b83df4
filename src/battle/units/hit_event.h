// Parameters of commandDoDamageEvent: a loss of hit points.
#pragma once

#include "battle/commands/record.h"
#include "core/base/game_object.h"

struct HitEvent {
  GameObject attacker{};  // may be nullptr
  int damage = 0;
  commands::Digit critical = false;
  // Damage of a skill. The format of battle logs counts it in the COMMON_ statistics, and all other damage in the
  // SKILL_ ones.
  commands::Digit skill = false;
  commands::Digit secondary = false;  // caused by a reflection, a curse or the like; can't be drained or reflected
  commands::Digit knocked = false;    // `knocked` and `chain` select the look of the number
  commands::Digit chain = false;
};

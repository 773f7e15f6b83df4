// Records of the commands that move a unit.
#pragma once

#include "battle/commands/command.h"
#include "engine/base/math.h"

namespace commands {

struct Walk {
  static constexpr Command::Type command = Command::commandMoveTarget;

  float speed = 0;
  engine::Vec3 to{}, from{};
};

struct Turn {
  static constexpr Command::Type command = Command::commandPlayTurn;

  int degrees = 0;  // to the right
};

struct ManualMove {
  static constexpr Command::Type command = Command::commandManualMove;

  engine::Vec3 from{}, direction{};
  float time = 0;  // seconds
};

struct Placement {
  static constexpr Command::Type command = Command::commandSetLocalPosition;

  engine::Vec3 place{};
};

struct PlaceChange {
  static constexpr Command::Type command = Command::commandChangePosition;

  GameObject other{};
};

struct Charge {
  static constexpr Command::Type command = Command::commandChargeAttack;

  float time = 0;  // seconds
  engine::Vec3 direction{}, from{};
  Digit isDuringCollision = false;  // the unit hits others all along the way, not only where it stops
  Digit isCheckCollision = false;   // the unit hits others at all
  Digit isPulling = false;          // the unit is pulled, and hits no others
};

struct Push {
  static constexpr Command::Type command = Command::commandPlayPush;

  engine::Vec3 direction{};
  float distance = 0;
};

// For commandPlayKnockBack and commandPlayKnockDown.
struct Knock {
  GameObject attacker{};  // only for a knockback
  engine::Vec3 place{};   // place of the victim
  engine::Vec3 source{};  // where the hit comes from
  float distance = 0;
};

}  // namespace commands

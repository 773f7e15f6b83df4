// Records (see record.h) of the commands that concern the battle as a whole.
#pragma once

#include <string>

#include "battle/commands/command.h"
#include "engine/base/math.h"

namespace commands {

// Describes a unit when it is placed.
struct Introduction {
  static constexpr Command::Type command = Command::commandUnitID;

  int unit = 0;  // its row in the table
  int rank = 0, tech = 0;
  int team = 0;  // 0 blue, 1 red
};

// Sent as commandLeagueInfo. It has no `command`, because `send` would log such a record as part of the fight, and this
// one belongs to the teams (HERO_INFO).
struct DuelNames {
  std::string blue, red;
};

struct HeroChange {
  static constexpr Command::Type command = Command::commandChangeHero;

  GameObject hero{};
  Digit isIn = false;
  engine::Vec3 place{};
};

// Ends the battle. In battles with an ArenaPlayController, `outcome` is its Outcome or DefencePlayController::Abort.
// Other battles send this only after a victory, always with 0.
struct Ending {
  static constexpr Command::Type command = Command::commandPlayHeroScene;

  int outcome = 0;
};

struct SupplyBox {
  static constexpr Command::Type command = Command::commandOpenSupplyBox;

  GameObject box{};
};

struct DefenceCard {
  static constexpr Command::Type command = Command::commandDefenceBuff;

  int id = 0;  // 0 for none
  int pointsLeft = 0;
};

struct DefenceRound {
  static constexpr Command::Type command = Command::commandDefenceRound;

  int ended = 0;
};

}  // namespace commands

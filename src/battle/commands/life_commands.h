// Records of the commands for a unit's counters, death and revival. The record of a hit is HitEvent.
#pragma once

#include "battle/commands/command.h"

namespace commands {

struct Stat {
  static constexpr Command::Type command = Command::commandUpdateStat;

  int which = 0;  // StageUnitStatus::STAT
  int amount = 0;
};

struct Death {
  static constexpr Command::Type command = Command::commandCheckDie;

  GameObject killer{};
};

struct Revival {
  static constexpr Command::Type command = Command::commandRevival;

  GameObject giver{};      // the unit whose buff is used
  bool isSupport = false;  // the giver is a team mate
  float percent = 0;       // share of its hit points that the unit revives with
};

struct FadeOut {
  static constexpr Command::Type command = Command::commandFadeoutMob;
};

}  // namespace commands

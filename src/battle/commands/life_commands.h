// The records of a unit's counters, its death and its revival. That of a hit is HitEvent.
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

  GameObject giver{};      // whose buff is used
  bool isSupport = false;  // the giver is a friend
  float percent = 0;       // of its hit points that it rises with
};

struct FadeOut {
  static constexpr Command::Type command = Command::commandFadeoutMob;
};

}  // namespace commands

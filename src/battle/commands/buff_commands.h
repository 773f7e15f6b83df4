// Records of the commands that add and remove buffs.
#pragma once

#include "battle/commands/command.h"

namespace commands {

struct ActiveBuff {
  static constexpr Command::Type command = Command::commandAddActiveBuff;

  GameObject attacker{};
  int id = 0;
  bool isLoop = false, isAddAllSupermonster = false, isInteractionBuff = false;
};

struct PassiveBuff {
  static constexpr Command::Type command = Command::commandAddPassiveBuff;

  GameObject attacker{};
  int id = 0;
  bool isFirstStart = false;
  int addType = 0, addIndex = 0, addBuffIndex = 0;  // as in BuffManager::Buff
};

// For commandRemoveActiveBuff and commandRemovePassiveBuff.
struct BuffRemoval {
  int position = 0;  // in the unit's list
};

}  // namespace commands

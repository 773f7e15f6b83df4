// The panel from which the heroes of a race go exploring. So far it doesn't open.
#pragma once

#include "data/tables/unit.h"
#include "lobby/not_yet.h"

class WorldExplorationInfo {
 public:
  static void SetData(Unit::RACE) { TellNotYetWritten(); }
};

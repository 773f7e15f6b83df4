// The stages of the conquest. So far the table isn't there.
#pragma once

#include <string>

#include "core/table.h"

class ConquestScript {
 public:
  enum StageKind { None = 0, NORMAL = 1, RANDOM = 2, CONTROL = 3, NAMED = 4, BOSS = 5, HIDDEN = 6 };

  StageKind stage_kind = None;
  std::string name;
  std::string map_name;

  static TableRow<ConquestScript> GET(int /*id*/) { return {}; }
};

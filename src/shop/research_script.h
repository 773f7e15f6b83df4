// The research goals. So far the table isn't there.
#pragma once

#include <string>
#include <vector>

#include "core/table.h"

class ResearchScript {
 public:
  enum KIND { MOD = 0, ITEM = 1, HERO = 2, SKIN = 3, BANNER = 4, ETC = 5 };

  std::string Name;
  int Reward = 0;  // an id of that kind

  static TableRow<ResearchScript> GET(int /*id*/) { return {}; }
  static std::vector<TableRow<ResearchScript>> GET_LIST(KIND /*kind*/) { return {}; }
};

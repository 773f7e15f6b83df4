// The lessons. So far the table isn't there.
#pragma once

#include <string>
#include <vector>

#include "core/table.h"

class ClickSchoolScript {
 public:
  enum SORT { NONE = 0, LEARNING = 1, VICTORY = 2, COLLECT = 3, STATISTICS = 4 };

  int id = 0;
  std::string name;

  static TableRow<ClickSchoolScript> GET(int /*id*/) { return {}; }
  static std::vector<TableRow<ClickSchoolScript>> GET_LIST(SORT /*sort*/) { return {}; }
};

// What clans do together. So far the table isn't there.
#pragma once

#include <string>

#include "core/table.h"

class ClanMissionScript {
 public:
  std::string name;

  static TableRow<ClanMissionScript> GET(int /*id*/) { return {}; }
};

// The summon bosses. So far the table isn't there.
#pragma once

#include "core/table.h"

class SummonScript {
 public:
  int envKind = 0;

  static TableRow<SummonScript> GET(int /*id*/) { return {}; }
};

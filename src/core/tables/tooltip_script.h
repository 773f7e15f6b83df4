// Tips that are shown during loading. The key of a tip's text is "tooltip_desc_" and the id, its picture "patch_" and
// the number `image`. The table is shipped beside the program, as the first download already shows tips.
#pragma once

#include <vector>

#include "core/tables/table.h"
#include "engine/base/ordered_map.h"

struct TooltipScript : Table<TooltipScript> {
  // Where a tip is shown. Any other number is the world stage that it belongs to.
  enum SORT : int { NO = 0, LEAGUE = 50, SUMMON = 51, DEFENCE = 52, FRIENDLY = 60, UIFLOW = 100, PATCH2UIFLOW = 200 };

  int ID = 0;
  SORT sort = NO;
  int image = 0;
  void read(Cells& row);

  std::string text() const;

  // The tips of a sort, grouped by their picture; both in the order of the file.
  static engine::OrderedMap<int, std::vector<TableRow<TooltipScript>>> GetTooltipList(SORT sort);
};

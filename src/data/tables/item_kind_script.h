// The kinds of items, and the heroes that can carry them.
#pragma once

#include <vector>

#include "core/tables/table.h"

class ItemKindScript : public Table<ItemKindScript> {
 public:
  // Each kind up to this one has its own list in the inventory; all others share one.
  static constexpr int PUBLIC_ITEM_KIND_ID_MAX = 9;

  int ID = 0;
  std::vector<int> LinkedHeroes;

  bool IsLinkedUnit(int hero_id) const;

  void read(Cells& row);
};

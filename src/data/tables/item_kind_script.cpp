/*
 * Reads each kind's id and heroes; a hero is linked if that list contains its id, so an empty list
 * links nobody.
 */
#include "data/tables/item_kind_script.h"

#include <algorithm>

namespace {
const TableFile<ItemKindScript> file("item_kind");
}

void ItemKindScript::read(Cells& row) {
  row.read(ID, 0, 999);
  row.read(LinkedHeroes);
}

bool ItemKindScript::IsLinkedUnit(int hero_id) const { return std::ranges::count(LinkedHeroes, hero_id) > 0; }

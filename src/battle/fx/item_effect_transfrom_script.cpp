#include "battle/fx/item_effect_transfrom_script.h"

#include <algorithm>
#include <optional>

#include "battle/fx/json_table.h"
#include "data/item_script.h"

using Script = ItemEffectTransfromScript;

namespace {

const JsonTable<Script> table("item_effect_transfrom", Script::INIT);
std::optional<std::vector<Script>> entries;

// The first of several alike.
const Script* find(int Script::*field, int id) {
  if (!entries || id <= 0) return nullptr;
  const auto entry = std::ranges::find(*entries, id, field);
  return entry == entries->end() ? nullptr : &*entry;
}

}  // namespace

bool Script::INIT() {
  entries = table.read();
  // An entry with an item's id is the item's, whatever skin it names.
  if (entries)
    for (Script& entry : *entries)
      if (entry.item_id >= 1) entry.skin_id = 0;
  return IS_INIT();
}

bool Script::IS_INIT() { return entries.has_value(); }

const Script* Script::GET_ITEM(int itemId) {
  const TableRow<ItemScript> item = ItemScript::GET(itemId);
  return item ? find(&Script::item_id, item->ImageID) : nullptr;
}

const Script* Script::GET_SKIN(int skinId) { return find(&Script::skin_id, skinId); }

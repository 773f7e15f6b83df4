#include "battle/fx/item_transfrom_script.h"

#include <algorithm>
#include <optional>
#include <set>

#include "battle/fx/json_table.h"
#include "data/stage_unit_script.h"

using namespace engine;

namespace {

const JsonTable<ItemTransfromScript> table("item_transfrom", ItemTransfromScript::INIT);
std::optional<std::vector<ItemTransfromScript>> entries;

const ItemTransfromScript* find(int heroId) {
  if (!entries) return nullptr;
  const auto own = std::ranges::find(*entries, heroId, &ItemTransfromScript::hero_id);
  if (own != entries->end()) return &*own;
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(heroId);
  if (!unit) return nullptr;
  const auto alike = std::ranges::find(*entries, unit->prefab, &ItemTransfromScript::name);
  return alike != entries->end() && alike->hero_id != 0 ? &*alike : nullptr;
}

}  // namespace

bool ItemTransfromScript::INIT() {
  entries = table.read();
  if (!entries) return false;
  std::set<int> heroes;
  for (const ItemTransfromScript& entry : *entries)
    if (!heroes.insert(entry.hero_id).second) {
      table.complain("hero " + std::to_string(entry.hero_id) + " is there twice");
      entries.reset();
      return false;
    }
  return true;
}

bool ItemTransfromScript::IS_INIT() { return entries.has_value(); }

const std::vector<ItemTransfromScript>& ItemTransfromScript::GET_LIST() {
  static const std::vector<ItemTransfromScript> none;
  return entries ? *entries : none;
}

Vec3 ItemTransfromScript::GET_POSITION(int heroId) {
  const ItemTransfromScript* const entry = find(heroId);
  return entry ? Vec3(entry->postionX, entry->postionY, entry->postionZ) : Vec3(0);
}

Vec3 ItemTransfromScript::GET_ROTATION(int heroId) {
  const ItemTransfromScript* const entry = find(heroId);
  return entry ? Vec3(entry->rotationX, entry->rotationY, entry->rotationZ) : Vec3(0);
}

Vec3 ItemTransfromScript::GET_SCALE(int heroId) {
  const ItemTransfromScript* const entry = find(heroId);
  return entry ? Vec3(entry->scaleX, entry->scaleY, entry->scaleZ) : Vec3(1);
}

ItemTransfromScript::Part ItemTransfromScript::GET_PART(int heroId) {
  const ItemTransfromScript* const entry = find(heroId);
  return entry ? entry->part : Left;
}

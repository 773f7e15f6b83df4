/*
 * Looks up figures among the loaded prefabs. unitFigure tries the unit's own model first and then
 * goes through the units of the same kind, from the closest id outwards, until one has a figure.
 */
#include "data/tables/figures.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <set>
#include <vector>

#include "core/assets/object_pool.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"

using namespace engine;

GameObject figureNamed(const std::string& name) {
  const GameObject found = ObjectPool::Instance()->loadingprefabs->getPrefab(name);
  return found && found->get<ClipPlayer>() ? found : nullptr;
}

GameObject unitFigure(const StageUnitScript& unit, std::string_view name) {
  if (unit.prefab.empty()) return nullptr;
  if (const GameObject own = figureNamed(format(name, unit.prefab))) return own;

  // Rows with the unit's own model are left out, as that name has just failed.
  std::vector<TableRow<StageUnitScript>> alike;
  std::ranges::copy_if(StageUnitScript::GET_LIST(), std::back_inserter(alike), [&unit](const auto& row) {
    return row->kind == unit.kind && row->prefab != unit.prefab && !row->prefab.empty();
  });
  // The difference is taken in 64 bits, since that of two ints can overflow. With equal distance,
  // such as 103 and 107 for 105, the earlier row of the table stays first.
  std::ranges::stable_sort(alike, {}, [&unit](const auto& row) { return std::abs(std::int64_t(row->id) - unit.id); });
  for (const TableRow<StageUnitScript>& row : alike) {
    // The same pattern is used, so a request for "summon_{0}" gets another summon figure.
    const GameObject figure = figureNamed(format(name, row->prefab));
    if (!figure) continue;
    static std::set<std::string> told;
    const std::string missing = format(name, unit.prefab);
    if (told.insert(missing).second)
      logWarning("there is no figure " + missing + ": " + row->prefab + " stands in for it");
    return figure;
  }
  return nullptr;
}

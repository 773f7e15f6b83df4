#include "battle/loading/formation_cells.h"

#include <algorithm>
#include <functional>

#include "battle/loading/map_json_manager.h"

// The first slot has the highest cell.
std::vector<int> formationCells(std::string_view json) {
  std::vector<int> cells = MapJsonManager::GetFormationJsonToObject(json).posArray;
  std::ranges::sort(cells, std::greater());
  return cells;
}

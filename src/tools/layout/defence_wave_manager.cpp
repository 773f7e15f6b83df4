/*
 * Keeps a map from wave number to grid cells and paints the cells in their wave's colour on each
 * frame. The drop-down list decides which wave is current: SetWaveNum() reads it, and the
 * operations on cells then work on that wave. One cell at a time can be selected, whether or not
 * it belongs to a wave, and AddGrid() and DeleteGrid() act on it. SetAreaData() replaces all waves
 * at once, and GetAreaData() turns them into records for saving.
 */
#include "tools/layout/defence_wave_manager.h"

#include <algorithm>

#include "engine/base/number.h"
#include "tools/layout/map_tool_manager.h"
#include "tools/layout/map_tool_tile_manager.h"
#include "tools/layout/pallet_btn.h"

using namespace engine;

REGISTER(DefenceWaveManager)
REGISTER(DefenceWaveSettting)

namespace {

constexpr Color black{0, 0, 0}, white{1, 1, 1};
constexpr Color waveColors[] = {
    black, {0, 0, 1}, {0, 1, 1}, {0.5f, 0.5f, 0.5f}, {0, 1, 0}, {1, 0, 0}, {1, 0.9215686f, 0.01568628f}};

// Waves beyond the table, such as 7, share black with wave 0.
Color colorOf(int wave) { return wave >= 0 && wave < int(std::size(waveColors)) ? waveColors[wave] : black; }

void hide(const std::vector<GameObject>& cells) {
  for (const GameObject& cell : cells) MapToolTileManager::highlight(cell, {});
}

}  // namespace

std::vector<MapJsonManager::AreaData> DefenceWaveManager::GetAreaData() const {
  std::vector<MapJsonManager::AreaData> areas;
  for (const auto& [wave, cells] : areaData) {
    MapJsonManager::AreaData& area = areas.emplace_back();
    area.AreaIndex = wave;
    for (const GameObject& cell : cells) {
      area.PX.push_back(cell->position().x);
      // The grid lies flat, so its second coordinate is z. PX and PY run in parallel: the same
      // index in both gives one cell.
      area.PY.push_back(cell->position().z);
    }
  }
  return areas;
}

void DefenceWaveManager::SetAreaData(const Waves& waves) {
  areaData = waves;
  selectedObj = nullptr;
  dropDown->clearOptions();
  for (const auto& [wave, cells] : areaData) dropDown->addOption(std::to_string(wave));
  // Must follow the filling of the list, from which it reads the current wave.
  SetWaveNum();
}

void DefenceWaveManager::SetSelectedGrid(const GameObject& cell) {
  // onFrame() repaints only the cells of waves and the new selection, so without this a former
  // selection outside all waves would stay white.
  hide({selectedObj});
  selectedObj = cell;
}

void DefenceWaveManager::SetSelectedGrid(const std::string& name) {
  if (const auto cells = currentCells())
    for (const GameObject& cell : *cells)
      if (cell->name == name) SetSelectedGrid(cell);
}

std::vector<GameObject>* DefenceWaveManager::currentCells() {
  const auto wave = areaData.find(curWave);
  return wave == areaData.end() ? nullptr : &wave->second;
}

// Reads the current wave from the drop-down list, and lists its cells.
void DefenceWaveManager::SetWaveNum() {
  // Takes the number from the option's text, not its index: with waves 0 and 2, index 1 is wave 2.
  curWave = parseInt(dropDown->option(dropDown->selected())).value_or(0);
  // The rows can wait while the panel is off, as onEnabled() calls this again.
  if (!activeAndEnabled()) return;
  std::vector<Tool::PalletBtn::Entry> entries;
  if (const auto cells = currentCells())
    for (const GameObject& cell : *cells) entries.push_back({int(entries.size()), cell->name, nullptr, this});
  content->setRows<Tool::PalletBtn>(entries);
}

void DefenceWaveManager::AddWave() {
  int wave = 0;
  while (areaData.contains(wave)) ++wave;
  // Naming the key is enough to insert an empty wave. The number is the lowest free one: with 0, 1
  // and 3 present it is 2.
  areaData[wave];
  dropDown->addOption(std::to_string(wave));
}

void DefenceWaveManager::DeleteWave() {
  const auto cells = currentCells();
  if (!cells) return;
  // Has to come before the erasure, which destroys the vector that `cells` points to.
  hide(*cells);
  areaData.erase(curWave);
  dropDown->removeOption(dropDown->selected());
  dropDown->setSelected(0);
  SetWaveNum();
}

void DefenceWaveManager::AddGrid() {
  const auto cells = currentCells();
  if (!selectedObj || !cells || std::ranges::count(*cells, selectedObj) > 0) return;
  cells->push_back(selectedObj);
  SetWaveNum();
}

void DefenceWaveManager::DeleteGrid() {
  if (const auto cells = currentCells(); cells && std::erase(*cells, selectedObj) > 0) SetWaveNum();
}

void DefenceWaveManager::onFrame() {
  for (const auto& [wave, cells] : areaData)
    for (const GameObject& cell : cells) MapToolTileManager::highlight(cell, colorOf(wave));
  // Painted last, so that white covers the colour of the cell's wave.
  MapToolTileManager::highlight(selectedObj, white);
}

void DefenceWaveManager::onDisabled() {
  for (const auto& [wave, cells] : areaData) hide(cells);
  SetSelectedGrid(GameObject());
}

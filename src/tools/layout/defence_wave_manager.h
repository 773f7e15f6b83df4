// Edits the areas of a map: groups of grid cells, each with a wave number and a colour.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/loading/map_json_manager.h"
#include "core/base/game_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/list.h"

class DefenceWaveManager : public engine::Component {
  COMPONENT(DefenceWaveManager, engine::Component)

  using Waves = std::map<int, std::vector<GameObject>>;  // numbers may have gaps

  engine::Ref<engine::Dropdown> dropDown;
  engine::Ref<engine::List> content;
  FIELDS(dropDown, content)

  std::vector<MapJsonManager::AreaData> GetAreaData() const;
  void SetAreaData(const Waves& waves);
  void SetSelectedGrid(const GameObject& cell);
  void SetSelectedGrid(const std::string& name);  // selects a cell of the current wave

  void SetWaveNum();
  void AddWave();
  void DeleteWave();
  void AddGrid();
  void DeleteGrid();
  OPERATIONS(SetWaveNum, AddWave, DeleteWave, AddGrid, DeleteGrid)

  void onEnabled() override { SetWaveNum(); }
  void onDisabled() override;
  void onFrame() override;

 private:
  std::vector<GameObject>* currentCells();

  Waves areaData;
  int curWave = 0;
  GameObject selectedObj;
};

// Older name of DefenceWaveManager.
class DefenceWaveSettting : public DefenceWaveManager {
  COMPONENT(DefenceWaveSettting, DefenceWaveManager)
};

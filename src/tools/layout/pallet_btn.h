// Row in the lists of the layout editor: a unit, a file, or a cell of a wave.
#pragma once

#include <string>

#include "core/base/game_object.h"

class DefenceWaveManager;
class MapToolManager;

namespace Tool {

class PalletBtn : public engine::Component {
  COMPONENT(PalletBtn, engine::Component)

  engine::Ref<engine::Text> number;  // shows a unit's id, as units can have the same name; null in other lists
  FIELDS(number)

  struct Entry {
    int unitId;  // index of the row in its list
    std::string label;
    engine::Ref<MapToolManager> mapManager{};
    engine::Ref<DefenceWaveManager> defenceManager{};
    int number = 0;
  };
  void SetData(const Entry& shown);

  void OnClickUnit();
  void OnClickLoadFile();
  void OnClickSaveFile();
  void OnClickSelectGrid();
  OPERATIONS(OnClickUnit, OnClickLoadFile, OnClickSaveFile, OnClickSelectGrid)

 private:
  Entry entry{};
};

}  // namespace Tool

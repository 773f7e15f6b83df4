// Shows one mod on the tile of its rank, with the sign of its division; or an empty slot.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "heroes/inventory/inventory_cell.h"

class ModScript;

class ModPanel : public InventoryCell {
  COMPONENT(ModPanel, InventoryCell)

  // 0 empties the cell.
  void SetData(TYPE type, int mod_id, bool isForEquip) override;
  int ModID() const { return shown().id; }
  TableRow<ModScript> Script;

  engine::Ref<engine::Sprite> Container;                 // background of an empty cell
  std::vector<engine::Ref<engine::Sprite>> Backgrounds;  // by rank
  std::vector<engine::Ref<engine::Sprite>> Divisions;
  engine::Ref<engine::Image> Division;
  engine::Ref<engine::Text> Effect;  // only in the inventory's cells; nullptr elsewhere
  FIELDS(Container, Backgrounds, Divisions, Division, Effect)

 private:
  Piece shown() const override;

  void showPictures();
};

// Shows one item. While a hero is being equipped, items that the player doesn't have are grey.
#pragma once

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "heroes/inventory/inventory_cell.h"

class ItemScript;

class ItemPanel : public InventoryCell {
  COMPONENT(ItemPanel, InventoryCell)

  void SetData(TYPE type, int item_id, bool isForEquip) override;
  int ItemId() const { return shown().id; }
  TableRow<ItemScript> Script;

  engine::Ref<engine::Material> grayscale;
  FIELDS(grayscale)

 private:
  Piece shown() const override;
  void showAvailable(bool available) override;
};

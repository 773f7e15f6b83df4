// The panel beside the mods. While a hero is being equipped, it shows the five slots, one of which is selected.
#pragma once

#include <vector>

#include "heroes/inventory/inventory_detail.h"

class ModScript;

class ModDetail : public InventoryDetail {
  COMPONENT(ModDetail, InventoryDetail)

  void OnClickRecommend() { OnClickTab(heroTab); }
  void OnClickModSlot(int index);
  OPERATIONS(OnClickModSlot)
  void OnClickEquip() override;
  // Asks the player first.
  void EquipMod(const ModScript& mod);

  int GetEquipIndex() const { return equipIndex; }
  void SetEquipIndex(int equip_index);
  bool isSlotFilled() const { return wornId() != 0; }  // only while equipping

  std::vector<GameObject> ModSlots;
  FIELDS(ModSlots)

 private:
  Piece::Kind kind() const override { return Piece::Kind::Mod; }
  int wornId() const override;
  std::string showHeroPage(bool shown) override;
  void redraw() override;

  void showSlot(int slot) const;
  void equipped();

  int equipIndex = 0;
};

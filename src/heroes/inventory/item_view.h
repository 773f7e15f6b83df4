// The inventory of items. It also lists items that the player lacks, except legendary ones. The view's data is the id
// of the hero to equip; then it lists only what that hero can carry.
#pragma once

#include "heroes/inventory/inventory_view.h"

class ItemView : public InventoryView {
  COMPONENT(ItemView, InventoryView)

  void InitAction(const std::string& data) override;
  void SelectFirstItemForTutorial();
  void OnClickNewItems() { OnClickTab(newTab); }
  OPERATIONS(OnClickNewItems)

  void onCreated() override;

 private:
  Piece::Kind kind() const override { return Piece::Kind::Item; }
  void captionDivisions() override;
  void showDivision(int division) override;
  void sort(std::vector<int>& ids) const override;
  void afterEquip() override;
};

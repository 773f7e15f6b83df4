// The inventory of items. It shows also those that the player lacks, but for the legendary ones. Its data is the id of
// the hero to equip, for whom it shows nothing but what that hero can carry.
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

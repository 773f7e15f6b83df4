// Base of the inventories of mods and items: tabs of cells beside a panel of details. Opened without data, an inventory
// is for browsing, and a second press on a cell locks or unlocks it. Opened for a hero, the second press equips.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/ui/tab_bar.h"
#include "heroes/inventory/division_view.h"
#include "heroes/inventory/inventory_detail.h"
#include "heroes/inventory/piece.h"

class AddResourceData;

class InventoryView : public engine::Component {
  COMPONENT(InventoryView, engine::Component)

  // Index of the tab for new things, the first one. One for each division follows.
  static constexpr int newTab = 0;
  static constexpr int mostNew = 100;  // cells in the tab for new things
  static int tabOf(int division) { return division + 1; }

  virtual void InitAction(const std::string& data) = 0;
  void OnClickTab(int tab);
  void OnClickDivisionButton(int division) { OnClickTab(tabOf(division)); }
  void OnClickContainer(int id);
  void OnClickToChips();
  OPERATIONS(OnClickTab, OnClickContainer, OnClickToChips)

  engine::Ref<TabBar> DivisionButtonTotal;
  engine::Ref<DivisionView> Cells;
  engine::Ref<InventoryDetail> Detail;
  engine::Ref<engine::Text> Hint, Notice;
  FIELDS(DivisionButtonTotal, Cells, Detail, Hint, Notice)

  void onCreated() override;
  void onDisabled() override;

 protected:
  // If the player doesn't own the hero, or hero_id is 0, the inventory is for browsing.
  void beginFor(int hero_id);
  void openFirstTab();
  void setCaption(int tab, const std::string& label, int count);
  bool isEquipping() const { return heroIDForEquip != 0; }
  void reset() { InitAction(""); }
  void select(int id);
  void heroesCombined();

  int heroIDForEquip = 0;

 private:
  virtual Piece::Kind kind() const = 0;
  virtual void captionDivisions() = 0;
  virtual void showDivision(int division) = 0;
  virtual void sort(std::vector<int>& ids) const = 0;
  virtual void afterEquip() = 0;

  void received(RecordTypes::Place, const AddResourceData& goods, const std::string&);
  void refresh();
  void refreshCaptions();
  void showDetail(int id);
  void showNew();
  void showNotice();

  bool hasBegun = false;
};

// Base of the panels beside the two inventories. They describe the selected mod or item on three pages. While a hero is
// being equipped, they compare it with the hero's own, and ask whether to equip it.
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "core/ui/tab_bar.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "heroes/inventory/inventory_cell.h"
#include "heroes/inventory/piece.h"

class HeroData;

class InventoryDetail : public engine::Component {
  COMPONENT(InventoryDetail, engine::Component)

  enum Tab { effectTab, pathTab, heroTab };

  // id 0: nothing is selected. hero_id 0: browsing. The action runs after the hero has been equipped.
  void SetData(int id, int hero_id, std::function<void()> selected_action);

  void OnClickTab(int tab);
  void OnClickAbility() { OnClickTab(effectTab); }
  void OnClickObtainPath() { OnClickTab(pathTab); }
  virtual void OnClickEquip() = 0;
  OPERATIONS(OnClickTab, OnClickEquip)

  GameObject Target, EquipPanel, Empty;  // only one of them is shown
  GameObject Print;                      // at the bottom, shown while browsing in place of the equip button
  engine::Ref<InventoryCell> TargetPanel, WornPanel;
  engine::Ref<engine::Text> Desc, WornStatus, Chosen, Status, Notice;
  engine::Ref<TabBar> Tabs;
  engine::Ref<engine::ScrollView> Pages;
  engine::Ref<engine::Button> EquipButton;
  FIELDS(Target, EquipPanel, Empty, Print, TargetPanel, WornPanel, Desc, WornStatus, Chosen, Status, Notice, Tabs,
         Pages, EquipButton)

 protected:
  virtual void redraw();
  Piece selected() const { return {kind(), selectedId}; }
  bool canEquip(const Piece& piece) const;
  // Returns the text with the key "MOD_..." or "ITEM_...".
  std::string message(const std::string& key) const;
  // Also tells what is lost.
  void ask(const Piece& piece, const std::string& question, std::function<void()> yes);
  // Returns a callback for the request that equips the hero. On success it runs the inventory's action and then `then`.
  std::function<void(bool succeeded)> whenEquipped(std::function<void()> then);

  int selectedId = 0;
  engine::SharedRef<HeroData> heroDataForEquip;  // nullptr while browsing

 private:
  virtual Piece::Kind kind() const = 0;
  virtual int wornId() const = 0;
  // Returns the text of the third page, and shows or hides its other parts.
  virtual std::string showHeroPage(bool shown) = 0;

  void showBrowsed();
  void showWorn();
  std::string effectText() const;

  std::function<void()> selectedAction;
};

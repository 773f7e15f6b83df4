// What the panels beside the two inventories share. They tell of the chosen mod or item on three pages. For a hero
// they set it against what the hero carries, and ask whether to put it on.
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

  // Either id may be 0, for none. The action runs when the hero has been equipped.
  void SetData(int id, int hero_id, std::function<void()> selected_action);
  bool tellsOf(int id) const { return selectedId == id; }

  void OnClickTab(int tab);
  void OnClickAbility() { OnClickTab(effectTab); }
  void OnClickObtainPath() { OnClickTab(pathTab); }
  virtual void OnClickEquip() = 0;
  OPERATIONS(OnClickTab, OnClickEquip)

  GameObject Target, EquipPanel, Empty;  // of which one shows
  GameObject Print;                      // at the foot, where the button stands for a hero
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
  // "MOD_" or "ITEM_", and the rest of the key.
  std::string message(const std::string& key) const;
  void ask(const Piece& piece, const std::string& question, std::function<void()> yes);
  // For a request's result: runs the inventory's action and then this, if the panel still shows the hero who asked.
  std::function<void(bool succeeded)> whenEquipped(std::function<void()> then);

  int selectedId = 0;
  engine::SharedRef<HeroData> heroDataForEquip;  // none while browsing

 private:
  virtual Piece::Kind kind() const = 0;
  virtual int wornId() const = 0;
  // Gives the text of the third page, and shows or hides what else belongs to it.
  virtual std::string showHeroPage(bool shown) = 0;

  void showBrowsed();
  void showWorn();
  std::string effectText() const;

  std::function<void()> selectedAction;
};

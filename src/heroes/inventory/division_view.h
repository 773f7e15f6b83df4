// The cells of the tab that an inventory shows. All tabs share one list, which creates only the visible cells.
#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class InventoryCell;

class DivisionView : public engine::Component {
  COMPONENT(DivisionView, engine::Component)

  // Fills the list from the top and clears the selection.
  void SetData(std::vector<int> shown, bool isEquipPanel);
  // Refreshes the visible cells: counts, signs for new things, locks and the selection.
  void UpdateState();
  void drop(const std::function<bool(int id)>& isGone);

  void select(int id);
  int selected() const { return selectedId; }  // 0: none
  bool lists(int id) const { return std::ranges::count(ids, id) > 0; }
  int first() const { return ids.empty() ? 0 : ids.front(); }

 private:
  void fill();

  std::vector<int> ids;
  bool isForEquip = false;
  int selectedId = 0;
};

// A cell of the inventory's list: a ModPanel or an ItemPanel that can be pressed.
class InventoryTile : public engine::Component {
  COMPONENT(InventoryTile, engine::Component)

  void SetData(int shown, bool isForEquip, bool isSelected);
  void OnClick() { callAll(click, id); }
  OPERATIONS(OnClick)

  engine::Bindings click;
  engine::Ref<InventoryCell> Cell;
  GameObject Border;
  FIELDS(click, Cell, Border)

 private:
  int id = 0;
};

#include "heroes/inventory/division_view.h"

#include "engine/ui/list.h"
#include "heroes/inventory/inventory_cell.h"

using namespace engine;

REGISTER(DivisionView)
REGISTER(InventoryTile)

void DivisionView::SetData(std::vector<int> shown, bool isEquipPanel) {
  ids = std::move(shown);
  isForEquip = isEquipPanel;
  selectedId = 0;
  fill();
  object().get<List>()->show(0);
}

void DivisionView::UpdateState() { object().get<List>()->redraw(); }

void DivisionView::drop(const std::function<bool(int id)>& isGone) {
  std::erase_if(ids, isGone);
  if (selectedId != 0 && isGone(selectedId)) return SetData(ids, isForEquip);
  fill();
}

void DivisionView::select(int id) {
  selectedId = id;
  UpdateState();
}

void DivisionView::fill() {
  object().get<List>()->setRows(
      ids, [this](InventoryTile& tile, const int& id) { tile.SetData(id, isForEquip, id == selectedId); });
}

void InventoryTile::SetData(int shown, bool isForEquip, bool isSelected) {
  id = shown;
  Cell->SetData(InventoryCell::WITH_COUNT, id, isForEquip);
  Border->setActive(isSelected);
}

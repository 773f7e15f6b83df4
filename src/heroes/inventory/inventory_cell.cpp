#include "heroes/inventory/inventory_cell.h"

#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "data/records/record_manager.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/things.h"

using namespace engine;

REGISTER(InventoryCell)

namespace {

// Appends the count. A non-breaking space keeps the "x" with its number when the name takes two lines.
std::string withUnbrokenCount(const std::string& name, int count) {
  std::string text = UIDefine::TEXT_WITH_COUNT(name, count);
  const std::size_t space = text.rfind(' ');
  if (space != text.npos && space > name.size()) text.replace(space, 1, "\u00A0");
  return count < thing::mostCopies ? text : format(Lang::MSG("BAG_FULL"), text);  // the player can't keep more copies
}

}  // namespace

void InventoryCell::describe(TYPE type, bool isForEquip) {
  NameText->object().setActive(type != IMAGE);
  if (type == WITH_COUNT) {
    UpdateCount(isForEquip);
    return;
  }
  NameText->setText(shown().nameWithColor());
  SetLockForEquipPanel();
}

int InventoryCell::UpdateCount(bool isForEquip) {
  const Piece piece = shown();
  if (piece.id == 0) return 0;
  const int count = piece.owned();
  NameText->setText(withUnbrokenCount(piece.nameWithColor(), count));
  showAvailable(count > 0 || !isForEquip);
  UpdateNewIcon();
  if (isForEquip)
    SetLockForEquipPanel();
  else
    initLock(WITH_COUNT, piece.id);
  return count;
}

void InventoryCell::UpdateNewIcon() {
  const auto [kind, id] = shown();
  if (id != 0) New->setActive(RecordManager::Instance()->IsNewItem(kind, id));
}

void InventoryCell::initLock(TYPE type, int id) {
  if (type != WITH_COUNT) return SetLockForEquipPanel();
  isLock = RecordManager::Instance()->IsLockItem(shown().kind, id);
  showPadlock();
}

void InventoryCell::ChangeLock() {
  isLock = !isLock;
  showPadlock();
  RecordManager::Instance()->SetLock(shown().kind, shown().id, isLock);
}

void InventoryCell::SetLockForEquipPanel() {
  Unlock->setActive(false);
  Lock->setActive(false);
}

void InventoryCell::showPadlock() {
  Unlock->setActive(!isLock);
  Lock->setActive(isLock);
}

#include "heroes/inventory/item_panel.h"

#include "data/tables/item_script.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(ItemPanel)

void ItemPanel::SetData(TYPE type, int item_id, bool isForEquip) {
  const TableRow<ItemScript> item = ItemScript::GET(item_id);
  if (!item) return;
  Script = item;
  MainImage->setSprite(Script->GetImage());
  showAvailable(true);
  describe(type, isForEquip);
}

void ItemPanel::showAvailable(bool available) {
  MainImage->setMaterial(available ? nullptr : grayscale);
  MainImage->setAlpha(available ? 1 : 0.5f);
}

Piece ItemPanel::shown() const { return {Piece::Kind::Item, Script ? Script->ID : 0}; }

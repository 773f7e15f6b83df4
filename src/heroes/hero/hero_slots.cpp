#include "heroes/hero/hero_slots.h"

#include "data/player/hero_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_texts.h"
#include "heroes/inventory/mod_panel.h"

using namespace engine;

REGISTER(HeroSlots)

void HeroSlots::SetData(const HeroData& hero) {
  const ItemScript* item = hero.Item.get();
  ItemSlotRank->setColor(UIDefine::GET_RANK_COLOR(item ? item->Rank : UIDefine::NONE));
  ItemSlotRankText->setText(getItemRankText(item));
  ItemName->setText(item ? item->GetNameWithColor() : "--");
  ItemImage->object().setActive(item != nullptr);
  if (item) ItemImage->setSprite(item->GetImage());

  for (std::size_t slot = 0; slot < ModPanels.size(); ++slot) {
    const int mod = hero.ModID.at(slot);
    ModPanels[slot]->object().setActive(ModScript::GET(mod) != nullptr);
    ModPanels[slot]->SetData(ModPanel::IMAGE, mod, false);
  }
}

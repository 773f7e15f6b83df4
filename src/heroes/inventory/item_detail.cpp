#include "heroes/inventory/item_detail.h"

#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "lobby/ui_view_manager.h"

using namespace engine;

REGISTER(HeroListForItemview)
REGISTER(ItemDetail)

namespace {

void returnToHero() {
  SoundManager::instance()->PlayUISound(SoundManager::item_mount);
  if (UIViewManager::Instance()->NowView() == View::item) UIViewManager::Instance()->PopView();
}

}  // namespace

void HeroListForItemview::UpdateItemKind(const ItemScript& itemScript) {
  while (heroFaceContent->childCount() > 0) destroy(heroFaceContent->child(0));
  const TableRow<ItemKindScript> kind = ItemKindScript::GET(itemScript.KindID);
  if (!kind) return;
  for (const int id : kind->LinkedHeroes) {
    const SharedRef<HeroData> hero = HeroData::GET(id);
    if (!hero) continue;
    const GameObject carrier = copy(Prototype, heroFaceContent);
    carrier->setActive(true);
    carrier->getInChildren<HeroFace>()->SetData(hero);
    carrier->find("Name")->get<Text>()->setText(hero->GetName(true));
  }
}

int ItemDetail::wornId() const { return heroDataForEquip->Item ? heroDataForEquip->Item->ID : 0; }

std::string ItemDetail::showHeroPage(bool shown) {
  HeroListGroup->object().setActive(shown);
  if (!shown) return "";
  HeroListGroup->UpdateItemKind(*ItemScript::GET(selectedId));
  return Lang::MSG("ITEM_CARRIERS");
}

void ItemDetail::OnClickEquip() {
  if (!canEquip(selected())) return;
  ask(selected(), Lang::MSG("ITEM_EQUIP_DESC1"),
      [this, id = selectedId] { heroDataForEquip->RequestEquipItem(id, whenEquipped(returnToHero)); });
}

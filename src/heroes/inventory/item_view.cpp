#include "heroes/inventory/item_view.h"

#include "core/tables/lang.h"
#include "core/ui/tab_bar.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/tables/item_script.h"
#include "data/tables/ranked.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "heroes/combine/popup_combination.h"
#include "heroes/inventory/division_view.h"

using namespace engine;

REGISTER(ItemView)

namespace {

// Returns the hero's item, or else the default one, as an example of the kind that the hero carries; nullptr without a
// hero.
TableRow<ItemScript> sampleFor(int hero_id) {
  const SharedRef<HeroData> hero = HeroData::GET(hero_id);
  if (!hero) return nullptr;
  return hero->Item ? hero->Item : ItemScript::GET(hero->UNIT_SCRIPT->default_item);
}

bool isSecret(const ItemScript& item) {
  return item.Rank == UIDefine::LEGENDARY && Piece{Piece::Kind::Item, item.ID}.owned() == 0;
}

}  // namespace

void ItemView::onCreated() {
  InventoryView::onCreated();
  listen(PopupCombination::ResultActionItem, &ItemView::reset);
  listen(PopupCombination::ResultActionHero, &ItemView::heroesCombined);
}

void ItemView::InitAction(const std::string& data) {
  beginFor(parseInt(data).value_or(0));
  const TableRow<ItemScript> sample = sampleFor(heroIDForEquip);
  DivisionButtonTotal->object().setActive(!sample);
  if (sample)
    OnClickDivisionButton(sample->GetDivision());
  else
    openFirstTab();
}

void ItemView::captionDivisions() {
  for (int i = 0; i < ItemScript::DIVISION_MAX; ++i)
    setCaption(tabOf(i), Lang::MSG(format("ITEM_DIVISION_{0}", i)), UserData::Instance()->GetItemDivisionCount(i));
}

void ItemView::showDivision(int division) {
  const TableRow<ItemScript> sample = sampleFor(heroIDForEquip);
  std::vector<int> ids = ItemScript::GET_DIVISIONS(division, true);
  std::erase_if(ids, [&sample](int id) {
    const TableRow<ItemScript> item = ItemScript::GET(id);
    return isSecret(*item) || (sample && item->KindID != sample->KindID);
  });
  Cells->SetData(std::move(ids), isEquipping());
}

void ItemView::sort(std::vector<int>& ids) const { sortByRank<ItemScript>(ids); }
void ItemView::afterEquip() { Cells->UpdateState(); }

void ItemView::SelectFirstItemForTutorial() {
  if (const int id = Cells->first()) OnClickContainer(id);
}

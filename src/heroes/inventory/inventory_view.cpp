#include "heroes/inventory/inventory_view.h"

#include "core/tables/lang.h"
#include "core/ui/ui_view.h"
#include "data/player/account_events.h"
#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"
#include "data/records/record_manager.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "heroes/combine/popup_combination.h"
#include "heroes/hero/hero_scan_panel.h"

using namespace engine;

REGISTER(InventoryView)

void InventoryView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
  listen(AccountEvents::received, &InventoryView::received);
  listen(HeroScanPanel::OnChangeHeroData, &InventoryView::refresh);
}

void InventoryView::onDisabled() {
  if (!hasBegun) return;
  RecordManager::Instance()->SaveData(RecordData::New);
  RecordManager::Instance()->SaveData(RecordData::Lock);
}

void InventoryView::beginFor(int hero_id) {
  const SharedRef<HeroData> hero = HeroData::GET(hero_id);
  heroIDForEquip = hero && hero->IsOwn ? hero_id : 0;
  hasBegun = true;
  Hint->setText(isEquipping() ? format(Lang::MSG("INVENTORY_HINT_EQUIP"), hero->GetName(true))
                              : Lang::MSG("INVENTORY_HINT_LOCK"));
}

void InventoryView::openFirstTab() {
  OnClickTab(RecordManager::Instance()->GetNewItemCount(kind()) > 0 ? newTab : tabOf(0));
}

void InventoryView::OnClickTab(int tab) {
  DivisionButtonTotal->select(tab);
  refreshCaptions();
  if (tab == newTab)
    showNew();
  else
    showDivision(tab - tabOf(0));
  showNotice();
  showDetail(0);
}

void InventoryView::showNew() {
  std::vector<int> ids = RecordManager::Instance()->GetNewItemList(kind());
  std::erase_if(ids, [this](int id) { return !Piece{kind(), id}.isKnown(); });
  sort(ids);
  ids.resize(std::min(ids.size(), std::size_t(mostNew)));
  Cells->SetData(std::move(ids), isEquipping());
}

void InventoryView::showNotice() {
  Notice->object().parent()->setActive(Cells->first() == 0);
  Notice->setText(Lang::MSG(DivisionButtonTotal->selected() == newTab ? "INVENTORY_NONE_NEW" : "INVENTORY_NONE"));
}

// Refreshes for mods and items that arrive while the inventory is open.
void InventoryView::received(RecordTypes::Place, const AddResourceData& goods, const std::string&) {
  if (!(kind() == Piece::Kind::Mod ? goods.mod : goods.item).empty()) refresh();
}

void InventoryView::refresh() {
  if (!hasBegun) return;
  const int chosen = Cells->selected();
  OnClickTab(DivisionButtonTotal->selected());
  // A new thing that was selected isn't listed as new any more. It stays selected if the player still has it.
  const bool isThere = Cells->lists(chosen) || Piece{kind(), chosen}.owned() > 0;
  if (isThere) select(chosen);
}

void InventoryView::select(int id) {
  Cells->select(id);
  showDetail(id);
}

void InventoryView::heroesCombined() {
  if (isEquipping() && !HeroData::GET(heroIDForEquip)->IsOwn) reset();
}

void InventoryView::refreshCaptions() {
  setCaption(newTab, Lang::MSG("NEW"), RecordManager::Instance()->GetNewItemCount(kind()));
  captionDivisions();
}

void InventoryView::setCaption(int tab, const std::string& label, int count) {
  const std::string number = count > mostNew ? format("{0}+", mostNew) : std::to_string(count);
  DivisionButtonTotal->tab(tab)->find("Text")->get<Text>()->setText(label + "\n(" + number + ")");
}

void InventoryView::OnClickContainer(int id) {
  RecordManager& records = *RecordManager::Instance();
  const bool isSecondPress = Cells->selected() == id;
  if (isSecondPress && !isEquipping()) records.SetLock(kind(), id, !records.IsLockItem(kind(), id));
  records.ItemCheck(kind(), id);
  select(id);
  if (isSecondPress && isEquipping()) Detail->OnClickEquip();
}

void InventoryView::showDetail(int id) {
  Detail->SetData(id, heroIDForEquip, [this] {
    afterEquip();
    refreshCaptions();
    showNotice();
  });
}

void InventoryView::OnClickToChips() { PopupCombination::SHOW(); }

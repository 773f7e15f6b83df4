#include "heroes/inventory/inventory_detail.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "data/player/hero_data.h"
#include "engine/base/format.h"

using namespace engine;

REGISTER(InventoryDetail)

std::string InventoryDetail::message(const std::string& key) const {
  return Lang::MSG(format("{0}_{1}", kind() == Piece::Kind::Mod ? "MOD" : "ITEM", key));
}

void InventoryDetail::SetData(int id, int hero_id, std::function<void()> selected_action) {
  selectedId = id;
  heroDataForEquip = HeroData::GET(hero_id);
  selectedAction = std::move(selected_action);
  redraw();
}

void InventoryDetail::redraw() {
  const bool isEquipping = bool(heroDataForEquip), hasChoice = selectedId != 0;
  Empty->setActive(!isEquipping && !hasChoice);
  Target->setActive(!isEquipping && hasChoice);
  EquipPanel->setActive(isEquipping);
  Print->setActive(!isEquipping);
  EquipButton->object().setActive(isEquipping);
  Tabs->object().setActive(hasChoice);
  Pages->object().setActive(isEquipping || hasChoice);
  if (isEquipping)
    showWorn();
  else
    showBrowsed();
  OnClickAbility();
}

void InventoryDetail::showBrowsed() {
  if (selectedId == 0) return Notice->setText(message("NOTICE_NORMAL"));
  TargetPanel->SetData(InventoryCell::NAME, selectedId, false);
  Desc->setText(selected().quotedDescription());
}

void InventoryDetail::showWorn() {
  const Piece worn{kind(), wornId()};
  WornPanel->object().setActive(worn.isKnown() || kind() == Piece::Kind::Mod);  // items have no empty cell
  WornPanel->SetData(InventoryCell::NAME, worn.id, true);
  WornStatus->setText(worn.isKnown() ? worn.effect() : message("NOTICE_EQUIP_EMPTY"));
  Chosen->setText(selectedId == 0 ? "--" : selected().nameWithColor());
  EquipButton->setInteractable(canEquip(selected()));
}

void InventoryDetail::OnClickTab(int tab) {
  Tabs->select(tab);
  const std::string ofHeroes = showHeroPage(tab == heroTab && selectedId != 0);
  const bool showsEffect = tab == effectTab || selectedId == 0;  // without a choice, effectText() asks for one
  Status->setText(showsEffect ? effectText() : tab == pathTab ? selected().obtainPath() : ofHeroes);
  Pages->setVertical(1);
}

std::string InventoryDetail::effectText() const {
  if (!heroDataForEquip) return selected().effect();
  if (selectedId == 0) return message("NOTICE_EQUIP");
  return selectedId == wornId() ? message("NOTICE_EQUIP_SAME") : selected().effect();
}

bool InventoryDetail::canEquip(const Piece& piece) const {
  return heroDataForEquip && piece.id != wornId() && piece.owned() > 0;
}

void InventoryDetail::ask(const Piece& piece, const std::string& question, std::function<void()> yes) {
  const Piece worn{kind(), wornId()};
  const std::string loss =
      worn.isKnown() ? format(message("EQUIP_DESC2"), worn.nameWithColor()) : Lang::MSG("INVENTORY_EQUIP_FOR_GOOD");
  PopupMessage::QUESTION({}, message("EQUIP_TITLE"), format(question, piece.nameWithColor()), loss, true,
                         whileAlive(std::move(yes)));
}

std::function<void(bool)> InventoryDetail::whenEquipped(std::function<void()> then) {
  return whileAlive([this, then = std::move(then)](bool succeeded) {
    if (!succeeded) return;
    selectedAction();
    then();
  });
}

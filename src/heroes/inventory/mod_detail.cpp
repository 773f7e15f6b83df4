#include "heroes/inventory/mod_detail.h"

#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/tab_bar.h"
#include "data/player/hero_data.h"
#include "data/tables/mod_script.h"
#include "engine/base/format.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/inventory/mod_panel.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(ModDetail)

namespace {

constexpr Color chosenNumber{1, 1, 1, 1}, otherNumber{0.5f, 0.5f, 0.5f, 1};

// Returns the next open slot that is empty, searching from `filled` and wrapping around; `filled` if there is none.
int nextEmptySlot(const HeroData& hero, int filled) {
  for (int step = 1; step < HeroData::MOD_MAX; ++step) {
    const int slot = (filled + step) % HeroData::MOD_MAX;
    if (HeroBookView::IsModSlotOpen(slot, hero.Tech) && hero.ModID[std::size_t(slot)] < 1) return slot;
  }
  return filled;
}

}  // namespace

void ModDetail::SetEquipIndex(int equip_index) { equipIndex = std::clamp(equip_index, 0, HeroData::MOD_MAX - 1); }
int ModDetail::wornId() const { return heroDataForEquip->ModID[std::size_t(equipIndex)]; }

void ModDetail::redraw() {
  InventoryDetail::redraw();
  Tabs->tab(heroTab)->setActive(!heroDataForEquip);
  if (!heroDataForEquip) return;
  Tabs->object().setActive(true);  // also before a mod is chosen
  for (int slot = 0; slot < HeroData::MOD_MAX; ++slot) showSlot(slot);
}

void ModDetail::showSlot(int slot) const {
  const SceneObject& button = *ModSlots.at(std::size_t(slot));
  const bool isOpen = HeroBookView::IsModSlotOpen(slot, heroDataForEquip->Tech);
  button.get<Button>()->setInteractable(isOpen);
  button.find("Padlock")->setActive(!isOpen);
  button.find("Glow")->setActive(slot == equipIndex);
  button.find("Mod")->setActive(isOpen);
  button.find("Mod")->get<ModPanel>()->SetData(ModPanel::IMAGE, heroDataForEquip->ModID[std::size_t(slot)], true);
  const Ref<Text> number = button.find("Number")->get<Text>();
  number->setText(isOpen ? std::to_string(slot + 1) : "");
  number->setColor(slot == equipIndex ? chosenNumber : otherNumber);
}

std::string ModDetail::showHeroPage(bool shown) {
  return shown ? Lang::MSG(format("MOD_RECOMMEND_{0}", int(ModScript::GET(selectedId)->GetDivision()))) : "";
}

void ModDetail::OnClickModSlot(int index) {
  SetEquipIndex(index);
  redraw();
}

void ModDetail::OnClickEquip() {
  if (const TableRow<ModScript> mod = ModScript::GET(selectedId)) EquipMod(*mod);
}

void ModDetail::EquipMod(const ModScript& mod) {
  const Piece piece{kind(), mod.ID};
  if (!canEquip(piece)) return;
  if (!ModScript::IsEnableEquip(mod.Rank, *heroDataForEquip, equipIndex)) {
    PopupMessage::MSG({}, "", Lang::MSG("INVALID_SUPER_MOD"));
    return;
  }
  const bool isLastSuper = mod.Rank == UIDefine::SUPER && piece.owned() == 1;
  ask(piece, Lang::MSG(isLastSuper ? "MOD_EQUIP_SUPER" : "MOD_EQUIP_DESC1"),
      [this, id = mod.ID] { heroDataForEquip->RequestEquipMod(equipIndex, id, whenEquipped([this] { equipped(); })); });
}

void ModDetail::equipped() {
  SoundManager::instance()->PlayUISound(SoundManager::mod_mount);
  OnClickModSlot(nextEmptySlot(*heroDataForEquip, equipIndex));
  TutorialManager::Instance()->playerDid(TutorialScript::SELECT::MOD_EQUIP);
}

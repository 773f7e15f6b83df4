// Finds the heroes for whom a reward is an upgrade, and equips them with it.
#include <algorithm>

#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_book_view.h"
#include "rewards/resource_cell.h"
#include "rewards/result/result_ui_reward_detail.h"

using namespace engine;

namespace {

constexpr float afterglow = 1;  // seconds
constexpr int empty = -1;       // ranks below every mod

int rankOfMod(int id) {
  const TableRow<ModScript> mod = ModScript::GET(id);
  return mod ? int(mod->Rank) : empty;
}

bool isSuper(int modId) { return rankOfMod(modId) == UIDefine::SUPER; }

// Returns the librarian's text. For the last super mod of its kind it adds the price of a copy, as the original is
// kept.
std::string adviceForMod(int id) {
  const std::string advice = Lang::MSG("LULU_ADVICE_TO_NEW_MOD_EQUIP_1");
  int held = 0;
  if (!isSuper(id) || !UserData::Instance()->GetModCount(id, held) || held != 1) return advice;
  return advice + "\n" + format(Lang::MSG("MOD_EQUIP_SUPER"), ModScript::GET(id)->GetNameWithColor());
}

}  // namespace

bool ResultUIRewardDetail::IsEquipMod(int mod_id) const {
  return std::ranges::any_of(heroDatas, [mod_id](const auto& hero) { return IsEquipMod(*hero, mod_id); });
}

bool ResultUIRewardDetail::IsEquipItem(int item_id) const {
  return std::ranges::any_of(heroDatas, [item_id](const auto& hero) { return IsEquipItem(*hero, item_id); });
}

// Never true for a second super mod.
bool ResultUIRewardDetail::IsEquipMod(const HeroData& hero, int mod_id) {
  if (isSuper(mod_id) && std::ranges::any_of(hero.ModID, isSuper)) return false;
  return GetEquipModSlot(hero, mod_id) != UIDefine::INVALID_VALUE;
}

bool ResultUIRewardDetail::IsEquipItem(const HeroData& hero, int item_id) {
  const TableRow<ItemScript> item = ItemScript::GET(item_id);
  if (!item || !hero.Item || hero.Item->Rank >= item->Rank) return false;
  const TableRow<ItemKindScript> kind = ItemKindScript::GET(item->KindID);
  return kind && kind->IsLinkedUnit(hero.ID());
}

int ResultUIRewardDetail::GetEquipModSlot(const HeroData& hero, int mod_id) {
  int chosen = UIDefine::INVALID_VALUE, toBeat = rankOfMod(mod_id);
  for (int slot = 0; slot < HeroData::MOD_MAX && HeroBookView::IsModSlotOpen(slot, hero.Tech); ++slot) {
    const int held = rankOfMod(hero.ModID[std::size_t(slot)]);
    if (held >= toBeat) continue;
    chosen = slot;
    toBeat = held;
  }
  return chosen;
}

// ---- Page

void ResultUIRewardDetail::InitEquipPanel(Reward reward, int item_id, int mod_id) {
  hidePages();
  IconPanel->setActive(false);
  SetEquipPanel(reward, item_id, mod_id);
}

void ResultUIRewardDetail::SetEquipPanel(Reward reward, int item_id, int mod_id) {
  selectedReward = reward;
  selectedItemID = item_id;
  selectedModID = mod_id;
  DisableSelectHero();
  EquipPanel->setActive(true);
  EquipIconPanel->setActive(true);

  const bool isItem = reward == Reward::Item;
  const RecordTypes::Kind kind = isItem ? RecordTypes::Kind::Item : RecordTypes::Kind::Mod;
  const int id = isItem ? item_id : mod_id;
  EquipLuluTitle->setText(Lang::MSG("LULU_ADIVICE_TITLE_1"));
  EquipLuluDesc->setText(Lang::MSG(isItem ? "LULU_ADVICE_TO_NEW_ITEM_EQUIP_0" : "LULU_ADVICE_TO_NEW_MOD_EQUIP_0"));
  EquipDetailIconText->setText(EquipDetailIcon->SetData(kind, id));
  EquipDetailDesc->setText(effectsOfResource(kind, id));
  for (int rank = UIDefine::RARE; const GameObject& effect : RewardEffects)
    effect->setActive(rank++ == rankOfResource(kind, id));
}

void ResultUIRewardDetail::ClickEquipButton() {
  const bool isItem = selectedReward == Reward::Item;
  for (std::size_t i = 0; i < std::min(heroDatas.size(), EquipHeroSelectButtons.size()); ++i) {
    const HeroData& hero = *heroDatas[i];
    screen().putOnCard(EquipHeroSelectButtons[i], hero);
    EquipHeroSelectButtons[i]->setActive(isItem ? IsEquipItem(hero, selectedItemID) : IsEquipMod(hero, selectedModID));
  }
  EquipIconPanel->setActive(false);
  EquipLuluTitle->setText(Lang::MSG("LULU_ADIVICE_TITLE_0"));
  EquipLuluDesc->setText(isItem ? Lang::MSG("LULU_ADVICE_TO_NEW_ITEM_EQUIP_1") : adviceForMod(selectedModID));
}

void ResultUIRewardDetail::SelectHero(int index) {
  HeroData& hero = *heroDatas.at(std::size_t(index));
  screen().pauseAutoRetry();
  for (const GameObject& button : EquipHeroSelectButtons) button->setActive(false);

  const auto answered = whileAlive([this, item = selectedItemID, mod = selectedModID](bool succeeded) {
    if (succeeded) screen().RemoveRewardAfterEquip(item, mod);
    endEquipping();
  });
  if (selectedReward == Reward::Item)
    hero.RequestEquipItem(selectedItemID, answered);
  else
    hero.RequestEquipMod(GetEquipModSlot(hero, selectedModID), selectedModID, answered);

  const GameObject effect = EquipEffects.at(std::size_t(index));
  screen().putOnCard(effect, hero);
  effect->setActive(true);
}

void ResultUIRewardDetail::endEquipping() {
  screen().OnClickRewardDetail();
  screen().resumeAutoRetry();
  after(afterglow, [this] {
    for (const GameObject& effect : EquipEffects) effect->setActive(false);
  });
}

void ResultUIRewardDetail::DisableSelectHero() {
  for (const GameObject& button : EquipHeroSelectButtons) button->setActive(false);
  EquipPanel->setActive(false);
}

#include "rewards/result/result_ui_reward_detail.h"

#include <algorithm>

#include "data/player/hero_data.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "heroes/hero/hero_book_view.h"

REGISTER(ResultUIRewardDetail)

namespace {

constexpr int empty = -1;  // ranks below every mod

int rankOfMod(int id) {
  const TableRow<ModScript> mod = ModScript::GET(id);
  return mod ? int(mod->Rank) : empty;
}

bool isSuper(int modId) { return rankOfMod(modId) == UIDefine::SUPER; }

}  // namespace

void ResultUIRewardDetail::InitData(Heroes heroes, ResultUIManager::Record record) {
  heroDatas = std::move(heroes);
  resultUiData = std::move(record);
}

bool ResultUIRewardDetail::IsEquipMod(int mod_id) const {
  return std::ranges::any_of(heroDatas, [mod_id](const auto& hero) { return IsEquipMod(*hero, mod_id); });
}

bool ResultUIRewardDetail::IsEquipItem(int item_id) const {
  return std::ranges::any_of(heroDatas, [item_id](const auto& hero) { return IsEquipItem(*hero, item_id); });
}

// A second super mod is never offered here.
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

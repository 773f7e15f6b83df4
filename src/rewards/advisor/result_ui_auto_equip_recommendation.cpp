// Finds better equipment for a hero in the player's inventory. Nothing is cached: each call reads the current state.
#include <algorithm>

#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "heroes/hero/hero_book_view.h"
#include "rewards/advisor/result_ui_auto_equip.h"

namespace {

constexpr int nothing = -1;  // ranks below every mod and item

// How well mods of each BuffScript::DIVISION suit a hero's feature; smaller is better.
using Priorities = std::array<int, BuffScript::MAX>;
constexpr Priorities PRIORITY_ATTACK{5, 1, 6, 7, 3, 2, 4}, PRIORITY_DEFENCE{3, 7, 1, 2, 4, 6, 5};
constexpr Priorities PRIORITY_BALANCE{7, 1, 2, 4, 3, 5, 6}, PRIORITY_RECOVERY{7, 5, 2, 3, 1, 6, 4};
constexpr Priorities PRIORITY_BUFF{7, 2, 3, 4, 1, 6, 5}, PRIORITY_DEBUFF = PRIORITY_BUFF,
                                                         PRIORITY_DISPEL = PRIORITY_BUFF;
// Index: Unit::FEATURE - 1.
constexpr std::array priorities{PRIORITY_ATTACK, PRIORITY_DEFENCE, PRIORITY_BALANCE, PRIORITY_RECOVERY,
                                PRIORITY_BUFF,   PRIORITY_DEBUFF,  PRIORITY_DISPEL};

int rankInSlot(const HeroData& hero, int slot) {
  const TableRow<ModScript> mod = ModScript::GET(hero.ModID[std::size_t(slot)]);
  return mod ? int(mod->Rank) : nothing;
}

// Returns the open slots that are empty or hold a mod up to rare, the lowest rank first.
std::vector<int> GetRecommendModSlots(const HeroData& hero) {
  std::vector<int> slots;
  for (int slot = 0; slot < HeroData::MOD_MAX; ++slot)
    if (HeroBookView::IsModSlotOpen(slot, hero.Tech) && rankInSlot(hero, slot) <= UIDefine::RARE) slots.push_back(slot);
  std::ranges::stable_sort(slots, {}, [&hero](int slot) { return rankInSlot(hero, slot); });
  return slots;
}

struct Candidate {
  int priority;
  int rank;
  int copy;  // 0: the first copy of the mod
  int id;
};

// Returns the player's mods except super ones: sorted by how well they suit the feature, and then by higher rank.
// Within a rank, second copies come after all first ones.
std::vector<Candidate> GetRecommendModSortedList(Unit::FEATURE feature) {
  std::vector<Candidate> candidates;
  const UserData& user = *UserData::Instance();
  for (const TableRow<ModScript>& mod : ModScript::GET_LIST()) {
    if (mod->Rank == UIDefine::SUPER) continue;
    int count = 0;
    user.GetModCount(mod->ID, count);
    const int priority = ResultUIAutoEquip::GetModFeaturePriority(mod->GetDivision(), feature);
    for (int copy = 0; copy < count; ++copy) candidates.push_back({priority, mod->Rank, copy, mod->ID});
  }
  std::ranges::sort(candidates, {},
                    [](const Candidate& mod) { return std::tuple(mod.priority, -mod.rank, mod.copy, mod.id); });
  return candidates;
}

bool fits(const ItemScript& item, const HeroData& hero) {
  const TableRow<ItemKindScript> kind = ItemKindScript::GET(item.KindID);
  return kind && kind->IsLinkedUnit(hero.ID());
}

}  // namespace

int ResultUIAutoEquip::GetModFeaturePriority(BuffScript::DIVISION division, Unit::FEATURE feature) {
  const auto row = std::size_t(feature) - 1, column = std::size_t(division);
  return row < priorities.size() && column < BuffScript::MAX ? priorities[row][column] : -1;
}

TableRow<ItemScript> ResultUIAutoEquip::GetRecommendItem(const HeroData& hero) {
  const int worn = hero.Item ? int(hero.Item->Rank) : nothing;
  if (worn > UIDefine::RARE) return nullptr;
  TableRow<ItemScript> best;
  const UserData& user = *UserData::Instance();
  for (const TableRow<ItemScript>& item : ItemScript::GET_LIST()) {
    int count = 0;
    if (item->Rank <= worn || !fits(*item, hero) || !user.GetItemCount(item->ID, count) || count < 1) continue;
    if (!best || std::pair(item->Rank, item->Grade) > std::pair(best->Rank, best->Grade)) best = item;
  }
  return best;
}

// Compares each candidate with one slot, in order, and skips both unless the candidate may take the slot. The replaced
// mod is lost, so the candidate must outrank it and suit the hero no worse. Therefore the next advice replaces nothing
// that this one gave.
std::vector<Equipping> ResultUIAutoEquip::GetRecommendMods(const HeroData& hero) {
  const Unit::FEATURE feature = hero.UNIT_SCRIPT->feature;
  const std::vector<int> slots = GetRecommendModSlots(hero);
  const std::vector<Candidate> candidates = GetRecommendModSortedList(feature);
  std::vector<Equipping> mods;
  for (std::size_t i = 0; i < std::min(slots.size(), candidates.size()); ++i) {
    const Candidate& mod = candidates[i];
    const TableRow<ModScript> worn = ModScript::GET(hero.ModID[std::size_t(slots[i])]);
    if (!worn || (worn->Rank < mod.rank && GetModFeaturePriority(worn->GetDivision(), feature) >= mod.priority))
      mods.push_back(Equipping::mod(slots[i], mod.id));
  }
  return mods;
}

bool ResultUIAutoEquip::canImprove(const HeroData& hero) {
  return GetRecommendItem(hero) || !GetRecommendMods(hero).empty();
}

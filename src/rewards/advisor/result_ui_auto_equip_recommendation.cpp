// Finds better equipment for a hero in the player's inventory. Nothing is cached: each call reads the current state.
#include <algorithm>

#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/tables/buff_kind.h"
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
  bool isForWalking;
  int rank;
  int copy;  // 0: the first copy of the mod
  int priority;
  int id;
};

bool isForWalking(const ModScript& mod) {
  const TableRow<BuffScript> first = mod.GetBuff(0);
  return first && first->Kind == Unit::BUFF_KIND::BUFF_RATE_MOVE_SPEED;
}

// Returns the player's mods except super ones, the best first: by rank, and within a rank by how well they suit the
// feature, with second copies after all first ones. Mods for a faster walk come last, because they replace nothing.
std::vector<Candidate> GetRecommendModSortedList(Unit::FEATURE feature) {
  std::vector<Candidate> candidates;
  const UserData& user = *UserData::Instance();
  for (const TableRow<ModScript>& mod : ModScript::GET_LIST()) {
    if (mod->Rank == UIDefine::SUPER) continue;
    int count = 0;
    user.GetModCount(mod->ID, count);
    const int priority = ResultUIAutoEquip::GetModFeaturePriority(mod->GetDivision(), feature);
    for (int copy = 0; copy < count; ++copy)
      candidates.push_back({isForWalking(*mod), mod->Rank, copy, priority, mod->ID});
  }
  std::ranges::sort(candidates, {}, [](const Candidate& mod) {
    return std::tuple(mod.isForWalking, -mod.rank, mod.copy, mod.priority, mod.id);
  });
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

// The best mod goes into the weakest slot, and so on until one doesn't outrank the mod in its slot. Then no mod is left
// that outranks a recommended one, so the next advice doesn't replace what this one gave.
std::vector<Equipping> ResultUIAutoEquip::GetRecommendMods(const HeroData& hero) {
  const std::vector<int> slots = GetRecommendModSlots(hero);
  std::vector<Equipping> mods;
  for (const Candidate& mod : GetRecommendModSortedList(hero.UNIT_SCRIPT->feature)) {
    if (mods.size() == slots.size()) break;
    const int slot = slots[mods.size()], worn = rankInSlot(hero, slot);
    if (worn >= mod.rank) break;
    if (worn != nothing && mod.isForWalking) break;  // the replaced mod is lost, and a faster walk isn't worth that
    mods.push_back(Equipping::mod(slot, mod.id));
  }
  return mods;
}

bool ResultUIAutoEquip::canImprove(const HeroData& hero) {
  return GetRecommendItem(hero) || !GetRecommendMods(hero).empty();
}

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
  int priority;
  int rank;
  bool isForWalking;
  int id;
};

bool isForWalking(const ModScript& mod) {
  const TableRow<BuffScript> first = mod.GetBuff(0);
  return first && first->Kind == Unit::BUFF_KIND::BUFF_RATE_MOVE_SPEED;
}

// Returns the player's mods except super ones, the best first: sorted by how well they suit the feature, then by higher
// rank; within a rank, mods for a faster walk come last.
std::vector<Candidate> GetRecommendModSortedList(Unit::FEATURE feature) {
  std::vector<Candidate> candidates;
  const UserData& user = *UserData::Instance();
  for (const TableRow<ModScript>& mod : ModScript::GET_LIST())
    if (int count = 0; mod->Rank != UIDefine::SUPER && user.GetModCount(mod->ID, count) && count > 0)
      candidates.push_back({ResultUIAutoEquip::GetModFeaturePriority(mod->GetDivision(), feature), mod->Rank,
                            isForWalking(*mod), mod->ID});
  std::ranges::sort(candidates, {},
                    [](const Candidate& mod) { return std::tuple(mod.priority, -mod.rank, mod.isForWalking, mod.id); });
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

// Each candidate is compared with one slot, in order. If it doesn't outrank the mod there, both are skipped.
std::vector<Equipping> ResultUIAutoEquip::GetRecommendMods(const HeroData& hero) {
  const std::vector<int> slots = GetRecommendModSlots(hero);
  auto slot = slots.begin();
  std::vector<Equipping> mods;
  for (const Candidate& mod : GetRecommendModSortedList(hero.UNIT_SCRIPT->feature)) {
    if (slot == slots.end()) break;
    const int worn = rankInSlot(hero, *slot);
    if (worn != nothing && mod.isForWalking) continue;  // the replaced mod is lost, and a faster walk isn't worth that
    if (worn < mod.rank) mods.push_back(Equipping::mod(*slot, mod.id));
    ++slot;
  }
  return mods;
}

bool ResultUIAutoEquip::canImprove(const HeroData& hero) {
  return GetRecommendItem(hero) || !GetRecommendMods(hero).empty();
}

#include "heroes/combine/picking.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_data.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "engine/base/collate.h"
#include "research/research_script.h"

namespace {

using SourceData = Picking::SourceData;
using Thing = Piece::Kind;

// Returns the heroes that can be combined: not those in a line-up or away, nor those from research, which can't be
// researched again.
std::vector<SourceData> freeHeroes() {
  const auto goals = ResearchScript::GET_LIST(ResearchScript::HERO);
  std::vector<SourceData> rows;
  for (const engine::SharedRef<HeroData>& hero : HeroData::GET_HERO_DATAS()) {
    if (!hero->IsOwn || hero->IsWork() || LineupManager::Instance()->IsLineup(hero->ID())) continue;
    if (std::ranges::any_of(goals, [&hero](const auto& goal) { return goal->Reward == hero->ID(); })) continue;
    rows.push_back({.piece = {Thing::Hero, hero->ID()}, .count = 1});
  }
  return rows;
}

std::vector<SourceData> unlockedPieces(Thing kind, bool toCombine) {
  const UserData& user = *UserData::Instance();
  const UserData::Counts owned = kind == Thing::Spray ? user.GetAllSprays()
                                 : kind == Thing::Mod ? user.GetAllMods()
                                                      : user.GetAllItems();
  std::vector<SourceData> rows;
  for (const auto& [id, count] : owned) {
    const Piece piece{kind, id};
    const bool isCombined = piece.rank() >= firstUnsplitRank(kind);
    if (isCombined == toCombine && !RecordManager::Instance()->IsLockItem(kind, id))
      rows.push_back({piece, piece.rank(), count});
  }
  return rows;
}

// Order of the source list: highest rank first, but items to combine by lowest grade.
bool standsBefore(const SourceData& a, const SourceData& b, Picking::DivisionKind division) {
  const auto place = [division](const SourceData& row) {
    return division == Picking::ItemCombination ? ItemScript::GET(row.piece.id)->Grade : -int(row.rank);
  };
  if (place(a) != place(b)) return place(a) < place(b);
  if (a.count != b.count) return a.count > b.count;
  if (division == Picking::SpraySplit) return a.piece.id < b.piece.id;
  return engine::sortsBefore(a.piece.name(), b.piece.name());
}

template <class Indices, class Value>
std::string joined(const Indices& indices, const Value& valueOf) {
  std::vector<int> values;
  for (const int index : indices) values.push_back(valueOf(index));
  return joinIds(values);
}

}  // namespace

Piece::Kind Picking::piecesOf(DivisionKind kind) {
  return std::array{Thing::Spray, Thing::Mod, Thing::Item, Thing::Mod, Thing::Item, Thing::Hero}.at(std::size_t(kind));
}

Picking::Picking(DivisionKind kind) : Picking() {
  nowDivision = kind;
  rows = kind == HeroCombination ? freeHeroes() : unlockedPieces(piecesOf(kind), IsCombination());
  std::ranges::stable_sort(rows, [kind](const SourceData& a, const SourceData& b) { return standsBefore(a, b, kind); });
}

void Picking::pick(int index, int wanted) {
  SourceData& source = rows.at(std::size_t(index));
  wanted = std::clamp(wanted, 0, source.count);
  if (IsCombination()) return fillSlots(index, wanted);
  if (wanted == 0) std::erase(basket, index);
  if (wanted > 0 && source.selectCount == 0) basket.insert(basket.begin(), index);
  source.selectCount = wanted;
}

// Adds pieces to the first empty slots, and removes them from the last ones.
void Picking::fillSlots(int index, int wanted) {
  int& picked = rows[std::size_t(index)].selectCount;
  for (int& slot : slots)
    if (slot == noRow && picked < wanted) slot = index, ++picked;
  for (std::size_t slot = slots.size(); slot-- > 0;)
    if (slots[slot] == index && picked > wanted) emptySlot(int(slot));
}

void Picking::emptySlot(int slot) {
  const int index = std::exchange(slots.at(std::size_t(slot)), noRow);
  if (index != noRow) --rows[std::size_t(index)].selectCount;
}

void Picking::ClickAll(UIDefine::RANK rank) {
  const bool takes = !isRankSelected(rank);
  for (int index = 0; index < int(rows.size()); ++index)
    if (row(index).rank == rank) pick(index, takes ? row(index).count : 0);
}

bool Picking::isAllSelectCombination() const { return std::ranges::count(slots, noRow) == 0; }
bool Picking::isReady() const { return IsCombination() ? isAllSelectCombination() : !basket.empty(); }

bool Picking::mayAdd(int index) const { return row(index).selectCount < row(index).count && !isAllSelectCombination(); }

bool Picking::IsAllSelected(int index) const {
  return isAllSelectCombination() ? row(index).selectCount > 0 : row(index).selectCount == row(index).count;
}

bool Picking::hasRank(UIDefine::RANK rank) const { return std::ranges::count(rows, rank, &SourceData::rank) > 0; }

bool Picking::isRankSelected(UIDefine::RANK rank) const {
  const auto hasSomeLeft = [rank](const SourceData& one) { return one.rank == rank && one.selectCount < one.count; };
  return GetSelectedCount(rank) > 0 && std::ranges::none_of(rows, hasSomeLeft);
}

int Picking::GetSelectedCount(UIDefine::RANK rank) const {
  int picked = 0;
  for (const SourceData& one : rows) picked += one.rank == rank ? one.selectCount : 0;
  return picked;
}

int Picking::chips() const {
  int sum = 0;
  for (const int index : basket) sum += chipsFor(row(index).piece.kind, row(index).rank) * row(index).selectCount;
  return sum;
}

std::string Picking::getDestinationIds() const {
  return joined(basket, [this](int index) { return row(index).piece.id; });
}
std::string Picking::getDestinationCounts() const {
  return joined(basket, [this](int index) { return row(index).selectCount; });
}
std::string Picking::getCombinationId() const {
  return joined(slots, [this](int index) { return row(index).piece.id; });
}

// The player's inventory. Things that the tables don't contain are ignored, as no screen could show them.
#include <algorithm>

#include "core/base/logger.h"
#include "data/player/user_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"

namespace {

using Counts = UserData::Counts;

template <class Script>
bool isKnown(int id) {
  if (Script::GET(id)) return true;
  Logger::Warning("there is no {0} {1} to own", Script::GET_SCRIPT_NAME(), id);
  return false;
}

template <class Script>
void increase(Counts& counts, int id, int count, int most) {
  if (id == 0 || count < 1 || !isKnown<Script>(id)) return;
  int& held = counts[id];
  held = count < most - held ? held + count : most;
}

void decrease(Counts& counts, int id, int count) {
  int* const held = counts.find(id);
  if (held && (*held -= count) < 1) counts.erase(id);
}

bool get(const Counts& counts, int id, int& count) {
  const int* const held = counts.find(id);
  count = held ? *held : 0;
  return held;
}

template <class Script, class Test>
int countKinds(const Counts& counts, const Test& test) {
  return int(std::ranges::count_if(counts, [&](const auto& owned) {
    const TableRow<Script> row = Script::GET(owned.first);
    return row && test(*row);
  }));
}
template <class Script>
int countOfRank(const Counts& counts, UIDefine::RANK rank) {
  return countKinds<Script>(counts, [rank](const Script& row) { return row.Rank == rank; });
}

// Sorts by the number that `group` returns for each row. Rows with the same number keep their order.
template <class Script, class Group>
Counts sorted(const Counts& counts, const Group& group) {
  std::vector<std::pair<int, Counts::Entry>> all;
  for (const Counts::Entry& owned : counts)
    if (const TableRow<Script> row = Script::GET(owned.first)) all.emplace_back(group(*row), owned);
  std::ranges::stable_sort(all, {}, &std::pair<int, Counts::Entry>::first);
  Counts result;
  for (const auto& [number, owned] : all) result.insert(owned.first, owned.second);
  return result;
}

}  // namespace

void UserData::AddSkin(int skin_id) {
  if (isKnown<SkinScript>(skin_id)) skins.insert(skin_id);
}
int UserData::GetSkinRankCount(UIDefine::RANK rank) const {
  return int(std::ranges::count_if(skins, [rank](int id) {
    const TableRow<SkinScript> skin = SkinScript::GET(id);
    return skin && skin->Rank == rank;
  }));
}

void UserData::IncSpray(int spray_id, int count) {
  increase<SprayScript>(sprays, spray_id, count, UIDefine::SPRAY_HAVE_MAX);
}
void UserData::DecSpray(int spray_id, int count) { decrease(sprays, spray_id, count); }
bool UserData::GetSprayCount(int spray_id, int& spray_count) const { return get(sprays, spray_id, spray_count); }
int UserData::GetSprayRankCount(UIDefine::RANK rank) const { return countOfRank<SprayScript>(sprays, rank); }

void UserData::IncMod(int mod_id, int count) { increase<ModScript>(mods, mod_id, count, UIDefine::MOD_HAVE_MAX); }
void UserData::DecMod(int mod_id, int count) { decrease(mods, mod_id, count); }
bool UserData::GetModCount(int mod_id, int& mod_count) const { return get(mods, mod_id, mod_count); }
int UserData::GetModCount(BuffScript::DIVISION division) const {
  return countKinds<ModScript>(
      mods, [division](const ModScript& mod) { return mod.Rank != UIDefine::SUPER && mod.GetDivision() == division; });
}
int UserData::GetModRankCount(UIDefine::RANK rank) const { return countOfRank<ModScript>(mods, rank); }
Counts UserData::GetAllMods() const {
  return sorted<ModScript>(
      mods, [](const ModScript& mod) { return mod.Rank == UIDefine::SUPER ? -1 : int(mod.GetDivision()); });
}

void UserData::IncItem(int item_id, int count) { increase<ItemScript>(items, item_id, count, UIDefine::ITEM_HAVE_MAX); }
void UserData::DecItem(int item_id, int count) { decrease(items, item_id, count); }
bool UserData::GetItemCount(int item_id, int& item_count) const { return get(items, item_id, item_count); }
int UserData::GetItemDivisionCount(int division) const {
  return countKinds<ItemScript>(items, [division](const ItemScript& item) { return item.GetDivision() == division; });
}
Counts UserData::GetAllItems() const {
  return sorted<ItemScript>(items, [](const ItemScript& item) { return item.GetDivision(); });
}
int UserData::GetItemRankGradeCount(UIDefine::RANK rank, int grade) const {
  const bool ofAnyGrade = rank != UIDefine::LEGENDARY || grade == 0;
  return countKinds<ItemScript>(
      items, [&](const ItemScript& item) { return item.Rank == rank && (ofAnyGrade || item.Grade == grade); });
}

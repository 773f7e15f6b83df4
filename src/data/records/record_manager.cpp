/*
 * Ties the kinds of records together: loads them at login, and passes rewards, locks and scanned
 * equipment to the right one. A reward becomes a history entry, whose things are then marked as
 * new. The history is saved with a delay, while marks, locks and scans are saved at once.
 */
#include "data/records/record_manager.h"

#include <algorithm>
#include <ranges>

#include "core/base/capped_sum.h"
#include "data/player/add_resource_data.h"
#include "data/player/lineup_manager.h"
#include "engine/base/format.h"
#include "engine/base/log.h"

using namespace engine;

REGISTER(RecordManager)

void RecordManager::loginComplete() {
  // Loading empties the lists and may change their paths, so a history save that is still waiting
  // has to run first.
  if (isPending(&RecordManager::saveHistory)) saveHistory();
  // Renaming comes before loading, because load() looks for the files under the new names. Each
  // kind has its own guard, so a failure in one doesn't keep the others from loading.
  guarded("taking records over", RecordData::takeOverUnnamedServer);
  for (RecordData* kind : all()) guarded("loading records", [kind] { kind->load(); });
  isLoginComplete = true;
}

// The enum value serves as the index: Event is 3 and gives eventData. A new kind needs its place
// in all().
void RecordManager::SaveData(RecordData::Kind kind) { all().at(kind)->Save(); }

// The records in the order of RecordData::Kind.
std::array<RecordData*, 7> RecordManager::all() {
  return {&getinfoData, &newCheckData, &lockData, &eventData, &noticeData, &analysisData, &scanData};
}

// For kinds that are amounts, value is the amount: 100 and then 50 make one line with id 0 and
// count 150. For the others it is an id: 7 and 7 make one line with id 7 and count 2.
void RecordTypes::GetInfo::addItem(Kind kind, int value) {
  if (value <= 0) return;
  const int id = isAmount(kind) ? 0 : value;
  auto line = std::ranges::find_if(itemInfo, [&](const ItemInfo& item) { return item.kind == kind && item.id == id; });
  // insert() returns the new line's position; the old iterator is no longer valid after it.
  if (line == itemInfo.end()) line = itemInfo.insert(line, {kind, id, 0});
  line->count = cappedSum(line->count, isAmount(kind) ? value : 1);
}

RecordManager::GetInfo RecordManager::CREATE_GET_INFO(Place place, const AddResourceData& resource, Date date,
                                                      const std::string& data) {
  GetInfo info{toText(date.toLocal()), place, data, {}};
  // Amounts of 0 leave no line, as addItem() ignores them. A resource without content therefore
  // gives an empty itemInfo, which ItemGet() checks for.
  info.addItem(Kind::Gold, resource.gold);
  info.addItem(Kind::Chip, resource.chip);
  info.addItem(Kind::Ball, resource.ball);
  info.addItem(Kind::BallSuper, resource.ballSuper);
  const std::pair<Kind, const std::vector<int>&> things[] = {
      {Kind::Mod, resource.mod},     {Kind::Item, resource.item}, {Kind::Skin, resource.skin},
      {Kind::Spray, resource.spray}, {Kind::Hero, resource.hero}, {Kind::Banner, resource.banner}};
  for (const auto& [kind, ids] : things)
    for (const int id : ids) info.addItem(kind, id);
  return info;
}

void RecordManager::ItemGet(Place place, const AddResourceData& resource, const std::string& data) {
  const GetInfo info = CREATE_GET_INFO(place, resource, Date::localNow(), data);
  if (!info.itemInfo.empty()) record(info, Kind::Spray);
}

void RecordManager::ItemGet(const GetInfo& getInfo) { record(getInfo, Kind::Banner); }

// Kinds with a higher number than lastNew enter the history but get no mark as new.
void RecordManager::record(const GetInfo& getInfo, Kind lastNew) {
  // Before the login there may be no path yet, and load() would discard the entry anyway.
  if (!isLoginComplete) return;
  getinfoData.Add(getInfo);
  if (!isPending(&RecordManager::saveHistory)) after(1, &RecordManager::saveHistory);  // once for many rewards in a row
  // Collects the result, so that several new things cause a single save, and things already marked
  // cause none.
  bool isAnyNew = false;
  for (const ItemInfo& item : getInfo.itemInfo)
    if (!isAmount(item.kind) && item.kind <= lastNew && newCheckData.mark(item.kind, item.id)) isAnyNew = true;
  if (isAnyNew) newCheckData.Save();
}

std::vector<RecordManager::GetInfo> RecordManager::GetInfoList(Date after) const {
  std::vector<GetInfo> later;
  // An entry of exactly the given time is left out.
  std::ranges::copy_if(GetAllList(), std::back_inserter(later),
                       [after](const GetInfo& info) { return info.getDate() > after; });
  return later;
}

// Looks for the last day with entries that isn't after the date, then returns that day's entries,
// newest first. With entries on the 3rd and the 5th, the 4th gives those of the 3rd.
std::vector<RecordManager::GetInfo> RecordManager::GetInfoListReverseDate(Date date) const {
  const auto dayOf = [](const GetInfo& info) { return info.getDate().toLocal().startOfDay(); };
  Date latest;
  for (const GetInfo& info : GetAllList())
    if (const Date day = dayOf(info); day <= date) latest = std::max(latest, day);
  std::vector<GetInfo> ofThatDay;
  // The default date means that no day was found.
  if (latest == Date()) return ofThatDay;
  std::ranges::copy_if(GetAllList() | std::views::reverse, std::back_inserter(ofThatDay),
                       [&](const GetInfo& info) { return dayOf(info) == latest; });
  return ofThatDay;
}

const std::vector<int>& RecordManager::GetNewItemList(Kind kind) {
  // Cleans first, so that the returned list has no things that are gone. It is a reference to the
  // live list, so later marks change it.
  if (newCheckData.clean(kind)) newCheckData.Save();
  return newCheckData.marked(kind);
}

void RecordManager::SetLock(Kind kind, int id, bool isLock) {
  if (isLock)
    lockData.mark(kind, id);
  else
    lockData.unmark(kind, id);
  lockData.Save();
}

void RecordManager::SetScanInfo(const std::string& nickname, int comment_seq, const std::string& clan_name, int banner,
                                const ScanHeroData& hero) {
  // A new scan of the same hero replaces the earlier one, as the key depends on the hero alone.
  scanData.set({nickname, RecordDataScanInfo::keyOf({hero.id}), 0, comment_seq, clan_name, banner, {}, {hero}});
}

void RecordManager::SetScanInfo(const std::string& nickname, int comment_seq, const std::string& clan_name, int banner,
                                const std::vector<ScanHeroData>& heroes, int formation) {
  Ids ids;
  for (const ScanHeroData& hero : heroes) ids.push_back(hero.id);
  // Fills missing places with 0, so the key is always made from the same number of ids. Searching
  // for a smaller line-up needs the same zeros.
  ids.resize(LineupManager::MEMBEM_MAX);
  scanData.set({nickname, RecordDataScanInfo::keyOf(ids), formation, comment_seq, clan_name, banner, {}, heroes});
}

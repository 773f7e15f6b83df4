/*
 * Keeps a list of marked ids for each kind of thing, at the index of the kind's number. Changes
 * stay in memory until Save() is called. Marks on items and mods can also vanish when the user
 * data no longer knows the thing.
 */
#include "data/records/record_data_marks.h"

#include <algorithm>

#include "data/player/user_data.h"

using namespace engine;

namespace {

// The count itself isn't used. Other kinds are never gone, so their marks last until unmark().
bool isGone(RecordTypes::Kind thing, int id) {
  int count;
  if (thing == RecordTypes::Kind::Item) return !UserData::Instance()->GetItemCount(id, count);
  if (thing == RecordTypes::Kind::Mod) return !UserData::Instance()->GetModCount(id, count);
  return false;
}

}  // namespace

bool RecordDataMarks::mark(Thing thing, int id) {
  Ids& ids = data[std::size_t(thing)];
  if (std::ranges::count(ids, id) > 0) return false;
  ids.push_back(id);
  return true;
}

bool RecordDataMarks::unmark(Thing thing, int id) { return std::erase(data[std::size_t(thing)], id) > 0; }

bool RecordDataMarks::isMarked(Thing thing, int id) {
  // This changes the list without saving, so the file keeps the old mark until the next Save().
  if (isGone(thing, id)) unmark(thing, id);
  return std::ranges::count(marked(thing), id) > 0;
}

bool RecordDataMarks::clean(Thing thing) {
  return std::erase_if(data[std::size_t(thing)], [thing](int id) { return isGone(thing, id); }) > 0;
}

void RecordDataMarks::Save() { RecordData::Save(path, toJson(data)); }

void RecordDataNew::Save() {
  for (std::size_t thing = 0; thing < RecordTypes::kindCount; ++thing) clean(Thing(thing));
  RecordDataMarks::Save();
}

JsonError RecordDataMarks::dataLoading(const std::string& text) {
  std::vector<Ids> lists;
  JsonError error = fromJson(text, lists);
  if (!error) take(lists);
  return error;
}

void RecordDataMarks::take(const std::vector<Ids>& lists) {
  // Surplus lists are ignored. Going through mark() drops duplicates: 5, 5, 7 becomes 5, 7.
  for (std::size_t i = 0; i < std::min(lists.size(), data.size()); ++i)
    for (const int id : lists[i]) mark(Thing(i), id);
}

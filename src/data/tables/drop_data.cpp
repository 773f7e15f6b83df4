/*
 * Reads where a thing can be obtained, checks it against the tables of stages and units, and lists
 * the places for the player. A wrong entry throws a TableError while the row is read, so the later
 * methods can rely on ids that exist or have a special meaning.
 */
#include "data/tables/drop_data.h"

#include <algorithm>

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/number.h"

using engine::format;

namespace {

constexpr int placesMax = 5;  // screens have no space for more

// Reads a cell like "9400;E;D": the id of a place, and the ranks at which the thing can be won there.
void readRanked(Cells& row, int& id, std::vector<std::string>& ranks) {
  // If this value stays, the result is id 0 without ranks.
  ranks = {"0"};
  row.read(ranks);
  const std::optional<int> first = engine::parseInt(ranks.front());
  if (!first) throw TableError("\"" + ranks.front() + "\" is no whole number");
  id = *first;
  // The id was the first part, so "9400;E;D" leaves the ranks E and D.
  ranks.erase(ranks.begin());
}

}  // namespace

void DropData::read(Cells& row) {
  row.read(Ball);
  row.read(StageID);
  row.read(League);
  row.read(Defence);
  readRanked(row, SummonID, SummonRank);
  readRanked(row, ConquestID, ConquestRank);
  row.read(Research);
  // The checks look into other tables, so a row that is read alone goes without them.
  if (!row.isAlone()) check();
}

void DropData::check() const {
  for (const int stage : StageID)
    if (stage != 0 && stage != TOTAL && !StageDataScript::GET(stage))
      throw TableError("DropData, not found stage: " + std::to_string(stage));
  if (SummonID >= 1 && SummonID != TOTAL && !StageUnitScript::GET(SummonID))
    throw TableError("DropData, not found unit: " + std::to_string(SummonID));
  if (placeCount() > placesMax) throw TableError("DropData, Too many dropCount: " + std::to_string(placeCount()));
}

// Adds up yes or no, not the ids: Ball 2, League 1 and SummonID 9400 make 3. StageID must not be
// empty, as its first entry is looked at. Conquests don't count because GetObtainPath doesn't list
// them.
int DropData::placeCount() const {
  return (Ball > 0) + (StageID.front() != 0) + (League > 0) + (Defence > 0) + (SummonID >= 1) + (Research > 0);
}

// Entries of 0 are left out first; otherwise a thing that no stage drops would match stage 0.
bool DropData::IsDropStage(int stage_id) const {
  return std::ranges::any_of(StageID, [&](int stage) { return stage != 0 && (stage == TOTAL || stage == stage_id); });
}

std::string DropData::GetObtainPath(bool horizontal) const {
  std::vector<std::string> places;
  // The number becomes part of the message's key, so Ball 2 needs a text DROP_BALL_2 and TOTAL
  // needs DROP_BALL_9999.
  if (Ball != 0) places.push_back(Lang::MSG("DROP_BALL_" + std::to_string(Ball)));
  for (const int id : StageID) {
    if (id == TOTAL)
      places.push_back(Lang::MSG("DROP_STAGE_ALL"));
    else if (const TableRow<StageDataScript> stage = StageDataScript::GET(id))
      places.push_back(format(Lang::MSG("DROP_STAGE"), stage->Name));
  }
  if (League != 0) places.push_back(Lang::MSG("DROP_LEAGUE"));
  if (Defence >= 1) places.push_back(Lang::MSG("DROP_DEFENCE"));
  if (SummonID == TOTAL)
    places.push_back(Lang::MSG("DROP_SUMMON_ALL"));
  else if (const TableRow<StageUnitScript> boss = StageUnitScript::GET(SummonID))
    places.push_back(format(Lang::MSG("DROP_SUMMON"), boss->name));
  if (Research != 0) places.push_back(Lang::MSG("DROP_RESEARCH"));
  // Keeps the title from standing above an empty list.
  if (places.empty()) places.push_back(Lang::MSG("DROP_INFO_NONE"));

  std::string all;
  for (const std::string& place : places)
    if (horizontal)
      addPhrase(all, place);
    else
      all += (all.empty() ? "" : "\n") + place;
  return "<color=green>" + Lang::MSG("OBTAIN_PATH") + "</color>\n" + all;
}

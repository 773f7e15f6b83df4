/*
 * Reads the wave table and answers lookups by round and wave kind, each by a walk through all
 * rows. Units and names come from the first matching row, stories from every matching row.
 */
#include "modes/war_island/defence/defence_wave_script.h"

#include <algorithm>

namespace {

const TableFile<DefenceWaveScript> file("defence_wave", {.repeatedIds = true});

constexpr int unitsMax = 7;

// Returns the first matching row, or nullptr.
TableRow<DefenceWaveScript> rowOf(int round, int wave) {
  for (const TableRow<DefenceWaveScript>& row : DefenceWaveScript::GET_LIST())
    if (row->round == round && row->wave_kind == wave) return row;
  return nullptr;
}

}  // namespace

void DefenceWaveScript::read(Cells& row) {
  row.read(id, 0);
  row.read(round, 1, 100);
  row.text(name, "name");
  row.read(wave_kind);
  // Seven cells are read in any case, to keep the later columns in place. Empty ones are skipped,
  // so 12, 0, 15 gives a list of two units.
  for (int place = 0; place < unitsMax; ++place) {
    int unitId = 0;
    row.read(unitId, 0, 9999);
    if (unitId != 0) unit.push_back(unitId);
  }
  row.read(stage_event_id, 0);
}

std::vector<int> DefenceWaveScript::GET_ROUND(int round, int wave) {
  const TableRow<DefenceWaveScript> row = rowOf(round, wave);
  return row ? row->unit : std::vector<int>();
}

std::string DefenceWaveScript::GET_NAME(int round, int wave) {
  const TableRow<DefenceWaveScript> row = rowOf(round, wave);
  return row ? row->name : "";
}

bool DefenceWaveScript::EXIST_STAGE_EVENT(int round, int wave) { return rowOf(round, wave) != nullptr; }

std::vector<int> DefenceWaveScript::GET_STAGE_EVENT_LIST(int round, int wave) {
  std::vector<int> events;
  for (const TableRow<DefenceWaveScript>& row : GET_LIST())
    if (row->round == round && row->wave_kind == wave) events.push_back(row->stage_event_id);
  // May contain 0 for rows without a story, which the caller has to remove.
  return events;
}

int DefenceWaveScript::GET_LAST_ROUND() {
  // Stays 0 if the table is empty.
  int last = 0;
  for (const TableRow<DefenceWaveScript>& row : GET_LIST()) last = std::max(last, row->round);
  return last;
}

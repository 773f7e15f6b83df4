/*
 * Reads the weekly missions, puts the required count into their descriptions, and looks up the
 * names of those who give them.
 */
#include "data/tables/world_mission.h"

#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"

namespace {
const TableFile<WorldMissionScript> file("world_mission", {.checksum = true});
}

void WorldMissionScript::read(Cells& row) {
  row.read(id, 0);
  row.read(npc);
  row.read(count, 0);
  row.read(type);
  row.read(type_value, 128);
  row.text(desc, "desc");
  desc = withRowNumbers(desc, {count});
}

// The enumerator's name is part of the text's key, as in "SPARK_NAME", so renaming one needs a new
// key.
std::string WorldMissionScript::nameOf(Npc giver) {
  return giver == NONE ? "" : Lang::MSG(engine::nameOf(giver) + "_NAME");
}

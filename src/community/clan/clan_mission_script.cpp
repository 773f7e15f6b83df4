#include "community/clan/clan_mission_script.h"

namespace {
const TableFile<ClanMissionScript> file("clan_mission");
}

void ClanMissionScript::read(Cells& row) {
  row.read(id, 0, 9999);
  row.text(name, "name");
  for (int* total : {&total_world, &total_league, &total_defence, &total_summon}) row.read(*total, 0, 999);
}

int ClanMissionScript::GetClanMissionCount() const {
  for (const int total : {total_world, total_league, total_defence, total_summon})
    if (total > 0) return total;
  return 0;
}

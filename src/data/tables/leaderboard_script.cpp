/*
 * Reads the leaderboards in column order; rows are keyed by `leaderboard_id`, not by `id`.
 */
#include "data/tables/leaderboard_script.h"

namespace {
const TableFile<LeaderboardScript> file("leaderboard");
}

void LeaderboardScript::read(Cells& row) {
  row.read(id);
  row.read(leaderboard_id, 64);
  row.text(name, "name");
  row.text(desc, "desc");
}

/*
 * Reads the daily missions and measures a player's progress in them. The kind decides almost
 * everything: which counter of Feats is compared with the goal, and which texts are shown.
 * Missions of the same kind therefore share their title and differ only in the numbers.
 */
#include "data/tables/mission_script.h"

#include "core/tables/lang.h"
#include "data/player/feats.h"
#include "engine/base/format.h"

namespace {

const TableFile<MissionScript> file("mission");

// Maps a kind to its counter. Kinds without one, such as DEFENCE_ROUND, give -1, which differs
// from a count of 0.
int countOf(MissionScript::KIND kind, const Feats& feats) {
  switch (kind) {
    case MissionScript::TRADE: return feats.ball;
    case MissionScript::WORLD: return feats.DailyWorld;
    case MissionScript::WORLD_WIN: return feats.DailyWorldWin;
    case MissionScript::LEAGUE: return feats.DailyLeague;
    case MissionScript::LEAGUE_WIN: return feats.DailyLeagueWin;
    case MissionScript::DEFENCE: return feats.DailyDefence;
    case MissionScript::SUMMON: return feats.DailySummon;
    case MissionScript::SUMMON_WIN: return feats.DailySummonWin;
    default: return -1;
  }
}

}  // namespace

void MissionScript::read(Cells& row) {
  row.read(ID, 1);
  row.read(Kind);
  row.read(Goal, 1);
  row.read(RewardGold, 0, 100'000);

  if (IsTrade() && ID != 1) throw TableError("only mission 1 can be a trade");
  if (IsTrade() && Goal < 100) throw TableError("a trade takes at least 100 balls");
}

std::string MissionScript::GetTitle() const { return Lang::MSG("MISSION_TITLE_" + std::to_string(Kind)); }

std::string MissionScript::GetDesc() const {
  // The goal is passed as argument 0 of the text, so one text serves missions with different
  // goals.
  return engine::format(Lang::MSG("MISSION_DESC_" + std::to_string(Kind)), Goal);
}

Progress MissionScript::progress(const Feats& feats) const { return {Feat::Amount, Goal, countOf(Kind, feats)}; }

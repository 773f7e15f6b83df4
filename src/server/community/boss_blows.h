// Converts between the damage that clients and battle logs report and that in BossFight. In reports, the damage to the
// boss itself includes the full hit points of the parts that fell; in BossFight it doesn't.
#pragma once

#include <string>
#include <vector>

#include "modes/war_island/conquest/conquest_game_data.h"
#include "server/community/boss_fight.h"

struct BattleReport;

namespace boss_blows {

// Reads what a client reports during a battle, and limits it to what is possible.
BossFight::Blows heard(const BossFight& fight, const std::string& fighter, const ConquestGameData::Blows& told);
// Reads the report at the end of a battle. `units` are the boss and its parts.
BossFight::Blows reported(const BossFight& fight, const std::string& fighter, const BattleReport& report,
                          const std::vector<int>& units, bool isVictory);
// Writes the fighter's damage into the data that the party receives.
void describe(const BossFight& fight, ConquestGameData::Member& fighter);

}  // namespace boss_blows

// How battles tell of the blows that a BossFight books. There the fall of a part hurts the boss, so clients and battle
// logs count what the part was worth among the boss's own wounds.
#pragma once

#include <string>
#include <vector>

#include "modes/war_island/conquest/conquest_game_data.h"
#include "server/community/boss_fight.h"

struct BattleReport;

namespace boss_blows {

// Of a battle that is fought now, as far as they can be.
BossFight::Blows heard(const BossFight& fight, const std::string& fighter, const ConquestGameData::Blows& told);
// Likewise, once it is over. The units are the boss and its parts.
BossFight::Blows reported(const BossFight& fight, const std::string& fighter, const BattleReport& report,
                          const std::vector<int>& units, bool isVictory);
// What the party hears of them.
void describe(const BossFight& fight, ConquestGameData::Member& fighter);

}  // namespace boss_blows

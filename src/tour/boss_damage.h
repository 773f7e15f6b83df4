#pragma once

#include <string>
#include <vector>

#include "server/community/running_conquest.h"

// Returns a player's damage to the boss of his battle, as his client would report it, from the battle log alone.
BossFight::HitPoints bossDamage(const RunningConquest& game, const std::string& fighter, const BattleReport& report,
                                const GameTables& tables);

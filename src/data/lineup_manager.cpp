#include "data/lineup_manager.h"

#include "data/hero_data.h"

REGISTER(LineupManager)

std::vector<std::shared_ptr<HeroData>> LineupManager::GetLineup(KIND, bool) const { return {}; }

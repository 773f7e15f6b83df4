// What the player's own inventory could do for a hero. Nothing is kept: every call looks at both as they are now.
#pragma once

#include <vector>

#include "core/tables/table.h"
#include "data/tables/buff_script.h"
#include "data/tables/unit.h"
#include "rewards/equip_in_turn.h"

class ItemScript;

namespace recommendation {

TableRow<ItemScript> GetRecommendItem(const HeroData& hero);  // none when it has the best
std::vector<Equipping> GetRecommendMods(const HeroData& hero);
bool canImprove(const HeroData& hero);

// The smaller, the better such a mod suits such a hero.
int GetModFeaturePriority(BuffScript::DIVISION division, Unit::FEATURE feature);

}  // namespace recommendation

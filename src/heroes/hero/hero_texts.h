// What the hero screens and the hero book write about a hero.
#pragma once

#include <string>

class HeroData;
class HeroSkill;
class ItemScript;
class StageUnitScript;

// What it does at that rank, and the buffs that it brings.
std::string skillText(const HeroSkill& skill, int rank);
// What the unit withstands, and whom it hits harder.
std::string traitText(const StageUnitScript& unit);
// Its five basic numbers at a rank, one a line. Those of a plan are green.
std::string basicValuesText(const StageUnitScript& unit, int rank, bool isPlanned);
// Traits, item, chain attack and mods. The item's numbers are those at the given levels.
std::string abilityText(const HeroData& hero, int rank, int tech, bool isPlanned);
// What the hero learns on the way to that rank.
std::string rankGainText(const HeroData& hero, int plannedRank);
// "+6" for a legendary item; nothing for any other, or none.
std::string getItemRankText(const ItemScript* item);

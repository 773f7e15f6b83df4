// What the hero screens and the hero book write about a hero.
#pragma once

#include <string>

class HeroData;
class HeroSkill;
class ItemScript;
class StageUnitScript;
struct Ability;

// What it does at that rank, and the buffs that it brings.
std::string skillText(const HeroSkill& skill, int rank);
// What the unit withstands, and whom it hits harder.
std::string traitText(const StageUnitScript& unit);
// The five basic ones, a line each. Those of a plan are green.
std::string basicValuesText(const Ability& ability, bool isPlanned);
// Traits, item, chain attack and mods.
std::string abilityText(const HeroData& hero, bool isPlanned);
// What the hero learns on the way to that rank.
std::string rankGainText(const HeroData& hero, int plannedRank);
// "+6" for a legendary item; nothing for any other, or none.
std::string getItemRankText(const ItemScript* item);

// Texts about a hero for the hero screens and the hero book.
#pragma once

#include <string>

class HeroData;
class HeroSkill;
class ItemScript;
class StageUnitScript;
struct Ability;

// Describes the skill at that rank, and its buffs.
std::string skillText(const HeroSkill& skill, int rank);
// Describes the unit's resistance, and which enemies it hits harder.
std::string traitText(const StageUnitScript& unit);
// The five basic values, one per line; green if they are planned.
std::string basicValuesText(const Ability& ability, bool isPlanned);
// Describes traits, item, chain attack and mods. The item's lines are for this rank and tech, present or planned, the
// chain attack is always that of the present rank.
std::string abilityText(const HeroData& hero, int rank, int tech, bool isPlanned);
// Some ranks bring a gain, such as a skill. Of those that the hero hasn't reached, describes the first one from
// `plannedRank` on, or else the last one.
std::string rankGainText(const HeroData& hero, int plannedRank);
// "+6" for a legendary item; empty for others, and for nullptr.
std::string getItemRankText(const ItemScript* item);

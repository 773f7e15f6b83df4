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
// Describes traits, item, chain attack and mods.
std::string abilityText(const HeroData& hero, bool isPlanned);
// Some ranks bring a gain, such as a skill. Of those that the hero hasn't reached, describes the first one from
// `plannedRank` on, or else the last one.
std::string rankGainText(const HeroData& hero, int plannedRank);
// "+6" for a legendary item; empty for others, and for nullptr.
std::string getItemRankText(const ItemScript* item);

// The line-ups that a player keeps, one for each kind of battle.
#pragma once

#include <algorithm>

namespace lineup {

enum Kind : int {
  FRIENDLY = 0,
  WORLD = 1,
  LEAGUE = 2,
  DEFENCE = 3,
  SUMMON = 4,
  CONQUEST = 5,
  COMPETITION = 6,
  PLUG = 7,
  MAX = 8,
};

inline constexpr int members = 5;
inline constexpr int chainMembers = 3;  // heroes in a chain attack
inline constexpr const char* noChainAttack = "0,0,0";

// Places of the first formation, from the front to the rear. A new player's heroes fill them in this order, because
// fighters are chosen first and a healer last.
inline constexpr int newcomersPlaces[members] = {2, 4, 0, 1, 3};

void enterAsNewcomer(int hero, auto& team) {
  const auto place = std::ranges::find_if(newcomersPlaces, [&](int each) { return team.at(each) == 0; });
  if (place != std::end(newcomersPlaces)) team.at(*place) = hero;
}

// Returns the heroes that fight in battles of this kind, from a player's line-ups for it and for the world map. The
// latter also fights friendly battles until the player chooses a line-up for them.
template <class Heroes>
const Heroes& fighters(Kind kind, const Heroes& own, const Heroes& worlds) {
  const bool isChosen = std::ranges::any_of(own, [](int hero) { return hero != 0; });
  return kind == FRIENDLY && !isChosen ? worlds : own;
}

}  // namespace lineup

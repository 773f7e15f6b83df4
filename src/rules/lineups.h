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

// Returns which line-up fights battles of this kind. Friendly battles use the world map's line-up as long as the
// friendly one is empty.
Kind inUse(Kind kind, const auto& friendly) {
  const bool isEmpty = std::ranges::count(friendly, 0) == std::ranges::ssize(friendly);
  return kind == FRIENDLY && isEmpty ? WORLD : kind;
}

}  // namespace lineup

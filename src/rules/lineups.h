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

// Puts a hero into the first empty place. A full line-up stays as it is.
void addHero(int hero, auto& team) {
  const auto place = std::ranges::find(team, 0);
  if (place != team.end()) *place = hero;
}

// Returns which line-up fights battles of this kind. Friendly battles use the world map's line-up as long as the
// friendly one is empty.
Kind inUse(Kind kind, const auto& friendly) {
  const bool isEmpty = std::ranges::count(friendly, 0) == std::ranges::ssize(friendly);
  return kind == FRIENDLY && isEmpty ? WORLD : kind;
}

}  // namespace lineup

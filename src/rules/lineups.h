// The line-ups that a player keeps, one for each kind of battle.
#pragma once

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
inline constexpr int chainMembers = 3;  // who attack in a chain
inline constexpr const char* noChainAttack = "0,0,0";

}  // namespace lineup

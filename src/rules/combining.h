// Rules for splitting and combining things.
#pragma once

#include <array>

#include "rules/things.h"

inline constexpr int piecesToCombine = 4;
inline constexpr int combinationGold = 100'000;

// Mods and items of this rank and above can be combined. Sprays can't. Things below it can be split.
constexpr thing::Rank firstUnsplitRank(thing::Kind kind) {
  return kind == thing::Kind::Mod ? thing::SUPER : thing::LEGENDARY;
}

// Chips for splitting one piece; 0 if it can't be split.
constexpr int chipsFor(thing::Kind kind, thing::Rank rank) {
  if (rank >= firstUnsplitRank(kind)) return 0;
  constexpr std::array sprays{10, 50}, items{1, 8};
  constexpr std::array mods{1, 4, 20};
  if (kind == thing::Kind::Mod) return mods.at(rank);
  return (kind == thing::Kind::Spray ? sprays : items).at(rank);
}

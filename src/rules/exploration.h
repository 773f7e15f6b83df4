// Heroes who are sent away to explore.
#pragma once

namespace exploration {

inline constexpr int leastLevel = 30;  // a hero's rank and tech
inline constexpr int mostHeroes = 9;
inline constexpr int mostOfARace = 3;
inline constexpr int nearHours = 1, farHours = 8;
inline constexpr int price = 5000;   // gold for an hour
inline constexpr int chips = 60;     // found in an hour, more or less; worth its price
inline constexpr int rareFinds = 2;  // of a far one

}  // namespace exploration

// Exploration: heroes are sent away for some hours and bring a reward.
#pragma once

namespace exploration {

inline constexpr int leastLevel = 30;  // minimum of a hero's rank and tech
inline constexpr int mostHeroes = 9;
inline constexpr int mostOfARace = 3;
inline constexpr int nearHours = 1, farHours = 8;
inline constexpr int price = 5000;   // gold per hour
inline constexpr int chips = 60;     // found per hour on average
inline constexpr int rareFinds = 2;  // additional finds after `farHours`

}  // namespace exploration

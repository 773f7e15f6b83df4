// Daily missions, and weekly missions, which characters on the world map give. Days and weeks begin at midnight UTC:
// server/calendar.cpp.
#pragma once

#include <array>

namespace mission {

inline constexpr int missionsPerDay = 4;

// Stages of the characters who give weekly missions. Each gives them once the stage's super ball has been taken.
inline constexpr std::array giverStages{1, 3, 5, 9, 10, 15};

// Reward of a weekly mission, to be multiplied by `rewardTimes`. That factor grows with the number of challenge levels
// that the player has mastered (`stagesToMaster`), counted from level 1 to the first one that is missing.
inline constexpr int weeksGold = 10'000, weeksChips = 100;
constexpr int rewardTimes(int challenges) { return challenges < 2 ? 1 : 5 * challenges - 5; }

}  // namespace mission

// The missions of the day, and those that the people of the world map give for a week. Days and weeks begin at midnight
// UTC: server/calendar.cpp.
#pragma once

#include <array>

namespace mission {

inline constexpr int aDay = 4;

// Where those people stand. Each gives missions once the stage's super ball is taken.
inline constexpr std::array giverStages{1, 3, 5, 9, 10, 15};

// Of a week's mission: so much gold and so many chips, times a number that grows with the challenges of the world map
// which the player has mastered, one after the other.
inline constexpr int weeksGold = 10'000, weeksChips = 100;
constexpr int rewardTimes(int challenges) { return challenges < 2 ? 1 : 5 * challenges - 5; }

}  // namespace mission

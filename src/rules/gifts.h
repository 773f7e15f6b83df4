// Gifts for daily attendance and from events for new players, and their times. They all come by mail.
#pragma once

#include <array>

namespace gift {

inline constexpr int attendanceDays = 7, attendanceBalls = 5;
inline constexpr int attendanceSuperBalls = 3;  // the last day's only gift
constexpr int attendanceGold(int day) { return 1000 * day * day; }

inline constexpr int eventDays = 28;                    // counted from the creation of the account
inline constexpr std::array letterHours{3, 5, 13, 15};  // in UTC, at which EventList::PUSH sends gifts
inline constexpr int reviewSuperBalls = 3;              // for reviewing the game

// Gifts for points in the word event, in the order of its page.
inline constexpr int exchangeGold = 5000, exchangeSuperBalls = 1, exchangeChips = 50, exchangeBalls = 10;

}  // namespace gift

// What the visitors' book gives each day, and the events to newcomers, and when. All of it comes by mail.
#pragma once

#include <array>

namespace gift {

inline constexpr int attendanceDays = 7, attendanceBalls = 5;
inline constexpr int attendanceSuperBalls = 3;  // all that the last day brings
constexpr int attendanceGold(int day) { return 1000 * day * day; }

inline constexpr int eventDays = 28;                  // from an account's first day on
inline constexpr std::array newsHours{3, 5, 13, 15};  // in UTC, at which the opening event sends word
inline constexpr int reviewSuperBalls = 3;            // for reviewing the game

// For the points of the event of words, in the order of its page.
inline constexpr int exchangeGold = 5000, exchangeSuperBalls = 1, exchangeChips = 50, exchangeBalls = 10;

}  // namespace gift

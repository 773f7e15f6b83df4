// Price and limits of clans.
#pragma once

namespace clan {

inline constexpr int price = 3000;  // gold
inline constexpr int mostMembers = 30;
inline constexpr int attendanceGoal = 50;  // attendances of all members in a week

}  // namespace clan

// The parties that set out on a conquest. Its grades are numbered from 0, and written as in grades.h.
#pragma once

#include <array>

#include "rules/grades.h"

namespace conquest {

inline constexpr int mostMembers = 5;
inline constexpr int countdownFrom = 5;  // until the game begins; each number stands for a second, also the 0

inline constexpr std::array priceByGrade{2000, 4000, 6000, 8000, 10000, 15000};  // gold
inline constexpr std::array levelByGrade{10, 20, 30, 40, 50, 70};                // rank and tech that every hero needs
constexpr bool isGrade(int grade) { return grade >= 0 && grade < int(conquestGrades.size()); }

}  // namespace conquest

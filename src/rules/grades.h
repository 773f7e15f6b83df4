// The grades of the league, of summon raids and of the conquest, and how they are written.
#pragma once

#include <array>

inline constexpr std::array summonGrades{"?", "E", "D", "C", "B", "A", "S"};  // "?" before the first victory
inline constexpr std::array conquestGrades{"E", "D", "C", "B", "A", "S"};
inline constexpr auto& leagueGrades = conquestGrades;
inline constexpr int highestSummonGrade = int(summonGrades.size()) - 1;

constexpr int leagueGrade(int points) {
  int grade = 0;
  for (const int from : {30, 90, 150, 300, 1000}) grade += points >= from;
  return grade;
}

// The grades of the league, of summon raids and of the conquest, and how they are written.
#pragma once

#include <algorithm>
#include <array>
#include <string_view>

inline constexpr std::array summonGrades{"?", "E", "D", "C", "B", "A", "S"};  // "?": no boss is summoned
inline constexpr std::array conquestGrades{"E", "D", "C", "B", "A", "S"};
inline constexpr auto& leagueGrades = conquestGrades;
inline constexpr int highestSummonGrade = int(summonGrades.size()) - 1;

template <class Letters>
int placeOf(const Letters& letters, std::string_view grade, int otherwise) {
  const auto found = std::ranges::find(letters, grade);
  return found == letters.end() ? otherwise : int(found - letters.begin());
}

inline constexpr std::array leagueGradeFrom{30, 90, 150, 300, 1000};  // points, for D to S
constexpr int leagueGrade(int points) {
  int grade = 0;
  for (const int from : leagueGradeFrom) grade += points >= from;
  return grade;
}

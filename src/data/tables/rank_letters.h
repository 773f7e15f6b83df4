// How ranks are written on the war island.
#pragma once

#include <array>

inline constexpr std::array summonGrades{"?", "E", "D", "C", "B", "A", "S"};

class SubViewConquest {
 public:
  static constexpr std::array RANK_STR{"E", "D", "C", "B", "A", "S"};
};

// How ranks are written on the war island.
#pragma once

#include <array>

inline constexpr std::array summonGrades{"?", "E", "D", "C", "B", "A", "S"};
inline constexpr std::array conquestGrades{"E", "D", "C", "B", "A", "S"};

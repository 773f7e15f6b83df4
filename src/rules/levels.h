// How far heroes and players can come, and what that opens. What a hero's next level costs: tables/hero_upgrade.csv.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

namespace level {

// A hero's rank and tech.
inline constexpr int highest = 50;  // of each; from there on the hero is overclocked
constexpr bool isHighest(int rank, int tech) { return rank >= highest && tech >= highest; }
// That a step from this level on succeeds, in percent: 90 for the first one, 20 in the end.
constexpr int overclockChance(int level) { return std::max(20, 90 - 2 * (level - highest)); }

inline constexpr int chainAttack = 30;  // the rank from which on a hero takes part in them

inline constexpr int modSlots = 5;
inline constexpr int techOfAModSlot = 10;  // opens the next one
constexpr bool isModSlotOpen(int slot, int tech) { return tech >= slot * techOfAModSlot; }

// A player's experience makes the grade of sync, from 0 on, which is shown as a percentage. Each grade opens another
// formation.
inline constexpr std::array syncExp{10, 50, 500, 3000, 6000};  // from which on the next grade holds
inline constexpr std::array syncRates{1, 5, 20, 50, 80, 99};
constexpr int syncGrade(int exp) {
  int grade = 0;
  for (const int from : syncExp) grade += exp >= from;
  return grade;
}
constexpr int syncRate(int exp) { return syncRates[std::size_t(syncGrade(exp))]; }

}  // namespace level

// Levels of heroes and players, and what they unlock. The price of a hero's next level is in tables/hero_upgrade.csv.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

namespace level {

// A hero's rank and tech.
inline constexpr int highest = 50;  // of each; from there on the hero is overclocked
constexpr bool isHighest(int rank, int tech) { return rank >= highest && tech >= highest; }
// Chance in percent that overclocking succeeds at this level: 90 for the first step, falling to 20.
constexpr int overclockChance(int level) { return std::max(20, 90 - 2 * (level - highest)); }

inline constexpr int chainAttack = 30;  // minimum rank for chain attacks

inline constexpr int modSlots = 5;
inline constexpr int techOfAModSlot = 10;  // tech levels for each further slot
constexpr bool isModSlotOpen(int slot, int tech) { return tech >= slot * techOfAModSlot; }

// A player's experience determines the grade of sync, which is counted from 0 and displayed as a percentage. Each grade
// unlocks another formation.
inline constexpr std::array syncExp{10, 50, 500, 3000, 6000};  // minimum experience of each grade from 1 on
inline constexpr std::array syncRates{1, 5, 20, 50, 80, 99};
constexpr int syncGrade(int exp) {
  int grade = 0;
  for (const int from : syncExp) grade += exp >= from;
  return grade;
}
constexpr int syncRate(int exp) { return syncRates[std::size_t(syncGrade(exp))]; }

// How often a day these earn experience.
inline constexpr int paidWorldWins = 10, paidChallengeWins = 20, paidLeagueWins = 10, paidSummonWins = 1,
                     paidDefenceWins = 10, paidMissions = 4;

}  // namespace level

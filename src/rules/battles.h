// What battles cost, how long they last, and how often they may be fought. The super pass makes them free.
#pragma once

#include <algorithm>

inline constexpr int battleTimeLimit = 300;  // seconds

// In gold. The price of a conquest goes by its grade: conquest.h.
inline constexpr int leaguePrice = 200;   // times the number of tries before it
inline constexpr int summonPrice = 300;   // the same, and times the rank
inline constexpr int defencePrice = 200;  // for each round that the player begins with

inline constexpr int islandPlaysADay = 5;  // of summon raids, and as many of the defence; the server may grant more

inline constexpr int battlesInARow = 10;  // that follow each other by themselves

// What is left of a summon boss, in percent: 0 only when nothing is.
constexpr int bossShareLeft(int now, int total) {
  return now < 1 ? 0 : std::max(1, int(float(now) / float(total) * 100));
}

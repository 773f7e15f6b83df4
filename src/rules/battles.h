// What battles cost, how long they last, and how often they may be fought. The super pass makes them free.
#pragma once

#include <algorithm>

inline constexpr int battleTimeLimit = 300;  // seconds

// Prices in gold. The price of a conquest depends on its grade: conquest.h.
inline constexpr int leaguePrice = 200;   // multiplied by the number of league battles earlier that day
inline constexpr int summonPrice = 300;   // multiplied by the boss's rank and the number of battles fought against it
inline constexpr int defencePrice = 200;  // multiplied by the number of the round in which the run begins

inline constexpr int islandPlaysADay = 5;  // for raids, and as many for the defence; the server may grant more

inline constexpr int battlesInARow = 10;  // longest automatic run, including its first battle

// Remaining hit points of a raid's boss in percent; at least 1 while there are any.
constexpr int bossShareLeft(int now, int total) {
  return now < 1 ? 0 : std::max(1, int(float(now) / float(total) * 100));
}

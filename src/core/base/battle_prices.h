// What battles cost, in gold. The client shows it and the server takes it; the super pass makes them free.
#pragma once

inline constexpr int leaguePrice = 200;   // times the number of tries before it
inline constexpr int summonPrice = 300;   // the same, and times the rank
inline constexpr int defencePrice = 200;  // for each round that the player begins with

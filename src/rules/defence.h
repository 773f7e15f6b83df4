// Where a run of the defence begins, and how strong its enemies are.
#pragma once

#include <algorithm>

namespace defence {

// At most so many rounds before the record.
inline constexpr int roundsToANewStart = 5;
constexpr int startRound(int record) { return std::max(1, record - record % roundsToANewStart + 1); }
// Whoever has held the last round begins as if it were still to come.
constexpr int startRound(int record, int lastRound) { return startRound(std::min(record, lastRound - 1)); }

// Of the enemies.
constexpr int rankOfRound(int round) { return round * (round < 10 ? 1 : round < 40 ? 2 : 3); }

}  // namespace defence

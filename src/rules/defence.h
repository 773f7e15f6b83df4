// The round in which a run of the defence begins, and the strength of its enemies.
#pragma once

#include <algorithm>

namespace defence {

// A run begins in the round after the last multiple of this number that the player's record has reached.
inline constexpr int roundsBetweenStarts = 5;
constexpr int startRound(int record) { return std::max(1, record - record % roundsBetweenStarts + 1); }
// After a victory in the last round, a run begins as if that round were still to come.
constexpr int startRound(int record, int lastRound) { return startRound(std::min(record, lastRound - 1)); }

// The enemies' rank in a round.
constexpr int rankOfRound(int round) { return round * (round < 10 ? 1 : round < 40 ? 2 : 3); }

}  // namespace defence

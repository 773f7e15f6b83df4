// Amounts and counts come from the server. However large it says they are, their sum must not turn round.
#pragma once

#include <algorithm>
#include <cstdint>

// On either side of 0, so that an int holds the sum or the difference of any two.
inline constexpr int largestAmount = 1'000'000'000;

inline int capped(std::int64_t amount) { return int(std::clamp<std::int64_t>(amount, -largestAmount, largestAmount)); }
inline int cappedSum(int a, int b) { return capped(std::int64_t(a) + b); }

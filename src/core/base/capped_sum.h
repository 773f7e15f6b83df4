// Sums of amounts and counts from the server, limited so that they can't overflow.
#pragma once

#include <algorithm>
#include <cstdint>

// The limit in both directions. An int can hold the sum or difference of any two such amounts.
inline constexpr int largestAmount = 1'000'000'000;

inline int capped(std::int64_t amount) { return int(std::clamp<std::int64_t>(amount, -largestAmount, largestAmount)); }
inline int cappedSum(int a, int b) { return capped(std::int64_t(a) + b); }

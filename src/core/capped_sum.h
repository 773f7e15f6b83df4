// Amounts come from the server. However large they are, their sum must not turn round.
#pragma once

#include <algorithm>
#include <cstdint>

inline int cappedSum(int a, int b) { return int(std::clamp<std::int64_t>(std::int64_t(a) + b, -INT32_MAX, INT32_MAX)); }

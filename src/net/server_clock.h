// The clock of a server that runs elsewhere. The device's can be hours wrong, but the day, explorations, events and the
// super pass end by the server's.
#pragma once

#include <string>

namespace server_clock {

inline constexpr const char* header = "Server-Time";  // of its replies, in Unix seconds
std::string reading();                                // what the server writes there

// From now on, Date::utcNow() goes by what replies tell. Not for a server within this program: they share a clock.
void follow();
void hear(const std::string& reading);
inline constexpr double tolerance = 5;  // seconds that the clocks may differ by: a slow reply explains as much

}  // namespace server_clock

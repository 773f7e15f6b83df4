// The clock of a server that runs elsewhere. The device's can be hours wrong, but the day, explorations, events and the
// super pass end by the server's.
#pragma once

#include <string>

#include "engine/base/date.h"

namespace server_clock {

inline constexpr const char* header = "Server-Time";  // of its replies, in Unix seconds
std::string reading();                                // what the server writes there

// For the server: from now on, Date::utcNow() is the later of the system's time and the last one that it returned, or
// that was saved. So what has begun never begins again, however the system's clock is set.
void runFrom(engine::Date saved);

// For the client of a server that runs elsewhere: from now on, Date::utcNow() goes by what replies tell.
void follow();
void hear(const std::string& reading);
inline constexpr double tolerance = 5;  // seconds that the clocks may differ by: a slow reply explains as much

}  // namespace server_clock

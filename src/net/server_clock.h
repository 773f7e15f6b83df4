// The server's time. The clock of a device can be hours wrong, so a client follows the clock of a server on another
// machine: it decides when the day, explorations, events and the super pass end.
#pragma once

#include <string>

#include "engine/base/date.h"

namespace server_clock {

inline constexpr const char* header = "Server-Time";  // a header of the server's replies: its time in Unix seconds
std::string reading();                                // the value of that header

double systemTime();  // Unix seconds
// For the server: from now on, Date::utcNow() is the system's time, but stands still while that is some minutes behind,
// so that small corrections don't end a day or a week twice.
void run(double (*clock)() = systemTime);

// For the client of a server on another machine: from now on, Date::utcNow() follows the times in the replies.
void follow();
void hear(const std::string& reading);

}  // namespace server_clock

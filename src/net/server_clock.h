// The server's time. The clock of a device can be hours wrong, so a client follows the clock of a server on another
// machine: it decides when the day, explorations, events and the super pass end.
#pragma once

#include <string>

#include "engine/base/date.h"

namespace server_clock {

inline constexpr const char* header = "Server-Time";  // a header of the server's replies: its time in Unix seconds
std::string reading();                                // the value of that header

// For the server: from now on, Date::utcNow() is the system's time, but stands still while that is some hours behind
// the last returned or saved time, as after another system has set the clock. If it is behind by more, the earlier time
// was wrong, and the server's time goes back; unless it is before `firstKnown`, because then the system's clock is
// wrong now.
void runFrom(engine::Date saved, engine::Date firstKnown);
engine::Date systemTime();  // what the system's clock shows, also while the server's time stands still

// For the client of a server on another machine: from now on, Date::utcNow() follows the times in the replies.
void follow();
void hear(const std::string& reading);

}  // namespace server_clock

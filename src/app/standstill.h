// What becomes of a program whose frame never ends (engine/app/frame_watch.h): it starts anew, for then it holds none
// of the memory that it has taken, and tells the player.
#pragma once

#include <string>

namespace standstill {

// In the player's language. Whoever plays on somebody else's server reads which one it was.
std::string notice();
[[noreturn]] void startAnew(const std::string& notice);
// What the new one does; it returns when the player has read it.
void tell(const std::string& title, const std::string& notice);

}  // namespace standstill

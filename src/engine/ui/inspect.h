// Looks over what is shown for faults that a player would stumble on. The tour asks at every station, so that no screen
// of the many needs a person to find them.
#pragma once

#include <string>
#include <vector>

namespace engine {

// A line each: elements that stick out of the picture, controls that lie upon each other, texts larger than their
// place or empty for want of their key. What can be scrolled into sight is fine, and so is what waits wholly outside.
std::vector<std::string> faultsInSight();

}  // namespace engine

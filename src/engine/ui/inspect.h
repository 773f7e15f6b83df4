// Looks over what is shown for faults that a player would stumble on. The tour asks at every station, so that no screen
// of the many needs a person to find them.
#pragma once

#include <string>
#include <vector>

namespace engine {

// A line each: elements that stick out of the picture, controls that lie upon each other, texts larger than their
// place or empty for want of their key. What can be scrolled into sight is fine, and so is what waits wholly outside.
//
// And controls and texts that hang out of the nearest panel, or control with a face, that holds them. Meant to be there
// are badges (a text with a panel of its own, on an anchor), frames round the whole panel, and what an anchor puts
// wholly beside it.
std::vector<std::string> faultsInSight();

}  // namespace engine

// Finds layout faults in what is shown. The tour calls this for each of its pictures, so that nobody has to check all
// screens by eye.
#pragma once

#include <string>
#include <vector>

namespace engine {

// Returns a line for each fault: controls and texts that extend beyond the picture or their scroll view, controls that
// overlap, texts that are larger than their place, or empty because their key is missing. Elements that can be scrolled
// into view are accepted, as are those that are completely outside.
//
// It also reports controls and texts that extend beyond the nearest panel, or control with a face, that contains them.
// Accepted are badges (a text with an anchor and its own panel), frames round the whole panel, and elements that an
// anchor places completely beside it.
std::vector<std::string> faultsInSight();

}  // namespace engine

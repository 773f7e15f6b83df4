/*
 * Collects roads as they are constructed, and hands out a copy sorted by chapter, then by name.
 */
#include "tools/tour/road.h"

#include <algorithm>

namespace {

// Built at the first call, so global roads can register in whichever order their files are
// initialized.
std::vector<const Road*>& known() {
  static std::vector<const Road*> roads;
  return roads;
}

}  // namespace

Road::Road(Chapter itsChapter, std::string_view itsName, void (*itsWay)(Traveller&), Server itsServer)
    : chapter(itsChapter), name(itsName), travel(itsWay), server(itsServer) {
  known().push_back(this);
}

std::vector<const Road*> Road::all() {
  std::vector<const Road*> roads = known();
  std::ranges::sort(roads, {}, [](const Road* road) { return std::pair(road->chapter, road->name); });
  return roads;
}

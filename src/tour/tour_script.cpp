#include "tour/tour_script.h"

#include <algorithm>

namespace {

std::vector<const TourScript*>& known() {
  static std::vector<const TourScript*> scripts;
  return scripts;
}

}  // namespace

TourScript::TourScript(Chapter itsChapter, std::string_view itsName, void (*itsSteps)(TourDriver&),
                       TourProcess::Server itsServer)
    : chapter(itsChapter), name(itsName), play(itsSteps), server(itsServer) {
  known().push_back(this);
}

std::vector<const TourScript*> TourScript::all() {
  std::vector<const TourScript*> scripts = known();
  std::ranges::sort(scripts, {}, [](const TourScript* script) { return std::pair(script->chapter, script->name); });
  return scripts;
}

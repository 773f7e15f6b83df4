#include "tour/layout_faults.h"

#include "engine/ui/inspect.h"

namespace {

// Gauges, numbers and words follow their units, also over the edge of the picture.
bool isUnitAtTheEdge(const std::string& fault) {
  return fault.find("/StageUI/") != fault.npos && fault.ends_with("sticks out of the picture");
}

}  // namespace

std::vector<std::string> layoutFaults() {
  std::vector<std::string> faults = engine::faultsInSight();
  std::erase_if(faults, isUnitAtTheEdge);
  return faults;
}

#include "core/base/device_spec.h"

#include "engine/device/device.h"

namespace {

// A device gets a point above the first value, and another above the second.
struct Standard {
  int first, second;
  int pointsOf(int value) const { return (value > first) + (value > second); }
};
constexpr Standard graphicsMemory{512, 1024}, megahertz{1600, 2000}, memory{2048, 3072};

}  // namespace

int DeviceSpec::getDeviceSpecPoint() {
  const engine::DeviceFacts& facts = engine::device().facts;
  return graphicsMemory.pointsOf(facts.graphicsMemory) + megahertz.pointsOf(facts.megahertz) +
         2 * memory.pointsOf(facts.memory);
}

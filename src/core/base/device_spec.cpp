#include "core/base/device_spec.h"

#include "engine/device/device.h"

namespace {

// Above the first a device earns a point, above the second another.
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

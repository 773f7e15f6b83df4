// Units fight on level ground, so their directions ignore the height.
#pragma once

#include "engine/base/math.h"

inline engine::Vec3 flattened(engine::Vec3 v) { return {v.x, 0, v.z}; }

// The length is 1, or 0 if both points are the same.
inline engine::Vec3 groundDirection(engine::Vec3 from, engine::Vec3 to) {
  return engine::normalized(flattened(to - from));
}

// Turns clockwise, seen from above.
inline engine::Vec3 turned(engine::Vec3 direction, float degrees) {
  return engine::aboutAxis(engine::axis::up, degrees) * direction;
}

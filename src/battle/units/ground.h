// Units fight on level ground: their directions leave the height out.
#pragma once

#include "engine/base/math.h"

inline engine::Vec3 flattened(engine::Vec3 v) { return {v.x, 0, v.z}; }

// Of length 1, or 0 when both are at one place.
inline engine::Vec3 groundDirection(engine::Vec3 from, engine::Vec3 to) {
  return engine::normalized(flattened(to - from));
}

// Clockwise, seen from above.
inline engine::Vec3 turned(engine::Vec3 direction, float degrees) {
  return engine::aboutAxis(engine::axis::up, degrees) * direction;
}

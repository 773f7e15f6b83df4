// 2D transformation: position, rotation and scale.
#pragma once

#include "engine/base/math.h"

#include <cmath>

namespace engine {

struct Placement {
  Vec2 right{1, 0}, up{0, 1};  // the local unit vectors in outer coordinates
  Vec2 origin{0, 0};

  // `degrees` turn counter-clockwise.
  static Placement at(Vec2 position, float degrees = 0, Vec2 scale = {1, 1}) {
    const float angle = degrees * pi / 180;
    const float cosine = degrees == 0 ? 1 : std::cos(angle), sine = degrees == 0 ? 0 : std::sin(angle);
    return {Vec2(cosine, sine) * scale.x, Vec2(-sine, cosine) * scale.y, position};
  }

  Vec2 apply(Vec2 point) const { return origin + right * point.x + up * point.y; }
  float area() const { return right.x * up.y - right.y * up.x; }
};

// Combines two placements; `inner` is relative to `outer`.
inline Placement operator*(const Placement& outer, const Placement& inner) {
  return {outer.right * inner.right.x + outer.up * inner.right.y, outer.right * inner.up.x + outer.up * inner.up.y,
          outer.apply(inner.origin)};
}

}  // namespace engine

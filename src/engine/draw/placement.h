// Where a flat thing stands, how it is turned and how large it is.
#pragma once

#include "engine/base/math.h"

#include <cmath>

namespace engine {

struct Placement {
  Vec2 right{1, 0}, up{0, 1};  // where one unit along the thing's own axes leads
  Vec2 origin{0, 0};

  // Turned counter-clockwise.
  static Placement at(Vec2 position, float degrees = 0, Vec2 scale = {1, 1}) {
    const float angle = degrees * pi / 180;
    const float cosine = degrees == 0 ? 1 : std::cos(angle), sine = degrees == 0 ? 0 : std::sin(angle);
    return {Vec2(cosine, sine) * scale.x, Vec2(-sine, cosine) * scale.y, position};
  }

  Vec2 apply(Vec2 point) const { return origin + right * point.x + up * point.y; }
  float area() const { return right.x * up.y - right.y * up.x; }
};

// `inner` stands within `outer`.
inline Placement operator*(const Placement& outer, const Placement& inner) {
  return {outer.right * inner.right.x + outer.up * inner.right.y, outer.right * inner.up.x + outer.up * inner.up.y,
          outer.apply(inner.origin)};
}

}  // namespace engine

// Projection of a plane in the world onto the screen.
#pragma once

#include "engine/base/math.h"

#include <cmath>
#include <optional>

namespace engine {

// Homogeneous screen coordinates, before the division by w: pixels from the upper left, depth (1 near, 0 far) and w.
// Differences and sums of such points keep straight lines straight, in perspective too.
using ScreenPoint = Vec4;

// A value that changes linearly over the screen.
struct Slope {
  float dx = 0, dy = 0, start = 0;

  float at(Vec2 pixel) const { return dx * pixel.x + dy * pixel.y + start; }
};

// A corner of the plane and two directions in it, which need not be perpendicular.
struct ScreenPlane {
  ScreenPoint corner{0}, across{0}, up{0};

  ScreenPoint at(Vec2 place) const { return corner + across * place.x + up * place.y; }
};

// Converts pixels to places on the plane: `across` and `up` give the place once they are divided by `whole`, the
// inverse of w.
struct PlaneSlopes {
  Slope across, up, whole, depth;

  // Returns nullopt for a plane seen edge-on.
  static std::optional<PlaneSlopes> of(const ScreenPlane& plane) {
    const auto column = [](ScreenPoint p) { return glm::dvec3(p.x, p.y, p.w); };
    const glm::dmat3 spread(column(plane.across), column(plane.up), column(plane.corner));
    if (std::abs(glm::determinant(spread)) < 1e-9) return {};
    const glm::dmat3 back = glm::inverse(spread);
    const auto slope = [&](glm::dvec3 shares) {
      const glm::dvec3 s = shares * back;
      return Slope{float(s.x), float(s.y), float(s.z)};
    };
    return PlaneSlopes{slope({1, 0, 0}), slope({0, 1, 0}), slope({0, 0, 1}),
                       slope({plane.across.z, plane.up.z, plane.corner.z})};
  }
};

}  // namespace engine

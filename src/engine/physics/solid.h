// The one shape that all colliders have: a box with a rounded skin. A sphere is a point with a skin, a capsule a line.
#pragma once

#include <array>
#include <optional>

#include "engine/base/math.h"

namespace engine {

struct Solid {
  Vec3 center{0};
  std::array<Vec3, 3> axes{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
  Vec3 half{0};         // of the box, along its axes
  float radius = 0;     // of the skin around it
  bool hollow = false;  // a room: only its walls are there, and they have no skin
  bool round = false;   // a room that is the upright cylinder within its box

  // How far `point` is from the surface, negative inside, and which way leads off it.
  struct Gap {
    float distance;
    Vec3 away;
  };
  Gap gapFrom(Vec3 point) const;
  // Returns the nearest point of the solid: `point` itself if it lies inside.
  Vec3 closestPoint(Vec3 point) const;
  // Returns how far a sphere gets along a unit direction before it touches the solid: 0 if it touches already, nullopt
  // if it doesn't within `length`.
  std::optional<float> cast(Vec3 origin, float sphereRadius, Vec3 direction, float length) const;
  // What stops that sphere: it gets as far as `distance`, and from there only along the surface, which faces `away`.
  // `stop` returns nullopt if the sphere meets nothing, only grazes the surface or moves away from it.
  struct Stop {
    float distance;
    Vec3 away;
  };
  std::optional<Stop> stop(Vec3 origin, float sphereRadius, Vec3 direction, float length) const;
  // Whether the two come within `margin` of each other.
  bool touches(const Solid& other, float margin = 0) const;
  Bounds bounds() const;

  // Returns this solid, extended by an upright line of this half length: a point meets the result where a line around
  // that point meets this solid.
  Solid grownBy(float halfLine) const;

 private:
  Vec3 toLocal(Vec3 v) const { return {dot(v, axes[0]), dot(v, axes[1]), dot(v, axes[2])}; }
  Vec3 toWorld(Vec3 v) const { return axes[0] * v.x + axes[1] * v.y + axes[2] * v.z; }
  Vec3 clamped(Vec3 local) const;
  bool isWithinRoom(Vec3 local) const { return hollow && clamped(local) == local; }
  std::optional<Stop> wallAhead(Vec3 local, float sphereRadius, Vec3 direction, float length) const;
  std::optional<Stop> roundWallAhead(Vec3 local, float sphereRadius, Vec3 direction, float length) const;
  Vec3 nearestInBox(Vec3 point) const;
  bool surrounds(const Solid& other, float margin) const;
};

}  // namespace engine

// A pair of whole numbers, such as a model's numbers of vertices and triangles.
#pragma once

#include <cstdlib>
#include <string>

#include "engine/base/format.h"

struct IntVector2 {
  int x = 0, y = 0;

  // Manhattan distance.
  static int Distance(IntVector2 a, IntVector2 b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }
  int Distance(IntVector2 other) const { return Distance(*this, other); }
  std::string ToString() const { return engine::format("IntVector2 [ x: {0} y: {1} ]", x, y); }

  friend IntVector2 operator+(IntVector2 a, IntVector2 b) { return {a.x + b.x, a.y + b.y}; }
  friend IntVector2 operator-(IntVector2 a, IntVector2 b) { return {a.x - b.x, a.y - b.y}; }
  bool operator==(const IntVector2&) const = default;
};

// Anchors and margins, with the text forms that templates use.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/math.h"

namespace engine {

// The part of its parent's rectangle that an element is attached to, as shares from the lower left. Written in words:
// "top left", "bottom", "center", "stretch" for the whole, "top stretch" for the upper edge, "middle stretch" for a
// horizontal line; or as numbers: "0.5 1", and "0 0 0.5 1" for an area.
struct Anchor {
  Vec2 low{0.5f}, high{0.5f};

  bool operator==(const Anchor&) const = default;
  Vec2 middle() const { return (low + high) / 2.f; }
  bool stretches(int axis) const { return low[axis] != high[axis]; }
  bool stretches() const { return low != high; }
};
std::string writeText(const Anchor& anchor);
bool readText(std::string_view text, Anchor& anchor);

// Margins or padding in units, written as in CSS: "16" for all sides, "8 16" for top and bottom, then left and right,
// "8 16 4 16" for top, right, bottom and left.
struct Sides {
  float top = 0, right = 0, bottom = 0, left = 0;

  bool operator==(const Sides&) const = default;
  Vec2 lower() const { return {left, bottom}; }
  Vec2 upper() const { return {right, top}; }
  Vec2 both() const { return lower() + upper(); }
};
std::string writeText(const Sides& sides);
bool readText(std::string_view text, Sides& sides);

inline Rect inset(Rect area, const Sides& sides) {
  return {area.x + sides.left, area.y + sides.bottom, std::max(0.f, area.width - sides.both().x),
          std::max(0.f, area.height - sides.both().y)};
}

}  // namespace engine

// Drawing on pixels in memory. y counts from the top.
#pragma once

#include "engine/draw/blend.h"
#include "engine/draw/mask.h"
#include "engine/draw/placement.h"

#include <algorithm>

namespace engine {

// Rounds to the nearest pixel. Positions are limited to ±1e6, as things may be far outside the picture; NaN becomes
// -1e6.
inline int nearestPixel(float value) { return int(std::floor(std::min(std::max(-1e6f, value), 1e6f) + 0.5f)); }

struct PixelRect {
  int left = 0, top = 0, right = 0, bottom = 0;

  bool operator==(const PixelRect&) const = default;
  int width() const { return right - left; }
  int height() const { return bottom - top; }
  bool empty() const { return right <= left || bottom <= top; }
  PixelRect within(PixelRect other) const {
    return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
            std::min(bottom, other.bottom)};
  }
  // Returns a rectangle that holds all pixels touched by the area between two corners.
  static PixelRect round(Vec2 low, Vec2 high) {
    return {nearestPixel(low.x - 0.5f), nearestPixel(low.y - 0.5f), nearestPixel(high.x + 0.5f),
            nearestPixel(high.y + 0.5f)};
  }
  PixelRect grown(int by) const { return {left - by, top - by, right + by, bottom + by}; }
};

struct Surface {
  Pixel* pixels = nullptr;
  int stride = 0;
  PixelRect clip;  // nothing is drawn outside

  Surface() = default;
  explicit Surface(Bitmap& bitmap)
      : pixels(bitmap.edit().data()), stride(bitmap.width()), clip{0, 0, bitmap.width(), bitmap.height()} {}
  Rows<Pixel> at(int x, int y) const { return {pixels + std::ptrdiff_t(y) * stride + x, stride}; }
  Surface clipped(PixelRect area) const {
    Surface part = *this;
    part.clip = clip.within(area);
    return part;
  }
};

void fill(const Surface& surface, PixelRect area, Pixel color);
void put(const Surface& surface, const Bitmap& bitmap, int x, int y, Tint tint = {});
void put(const Surface& surface, const Mask& mask, int x, int y, Pixel color);
// The line has round ends.
void putLine(const Surface& surface, Vec2 from, Vec2 to, float width, Pixel color);
// Corners keep their size; the bitmap's middle row and column fill what lies between them.
void putStretched(const Surface& surface, const Bitmap& bitmap, PixelRect area, Tint tint);
// `placement` leads from the bitmap's pixels to the surface's. The bitmap's outermost pixels must be transparent.
void putTurned(const Surface& surface, const Bitmap& bitmap, const Placement& placement, Tint tint = {});

}  // namespace engine

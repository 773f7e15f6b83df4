// Fills polygons on the screen, pixel by pixel, behind a depth test. Knows nothing of cameras.
#pragma once

#include "engine/base/math.h"
#include "engine/draw/card_picture.h"
#include "engine/draw/screen_plane.h"

#include <array>
#include <span>
#include <vector>

namespace engine {

// Red, green, blue and alpha within 0..1; the colours are multiplied by alpha. Alpha 0 adds light.
using Ink = Vec4;

struct InkedPoint {
  ScreenPoint at{0};
  Ink ink{0};
};

// How the colours of a picture are changed: picture × multiply + its alpha × add. No alpha in `multiply` adds light.
struct PictureInk {
  Ink multiply{1};
  Vec3 add{0};
  float eaten = 0;  // this share is gone, in ragged holes with a coloured rim
  Color rim;

  bool isNone() const { return multiply == Ink(1) && add == Vec3(0) && eaten == 0; }
};

enum class Depth {
  write,  // hides what lies behind it and is drawn later
  test,   // only hidden itself
};

class Raster {
 public:
  // Rows or columns of pixels.
  struct Range {
    int begin = 0, end = 0;
  };

  // Draws into the pixels whose centres lie within `area`, from the upper left. Nothing hides anything there yet.
  void begin(Bitmap& target, Rect area);

  // Convex; a colour runs evenly from corner to corner.
  void fill(std::span<const InkedPoint> polygon, Depth depth);
  // Spreads the picture over the plane from its corner. `part` tells which part is shown, from its lower left, in 0..1.
  void lay(const CardPicture& picture, const ScreenPlane& plane, Rect part, const PictureInk& ink, Depth depth);

  // For surfaces that colour themselves: calls row(y, begin, end) for the pixels within a convex polygon.
  template <class Row>
  void forEachRow(std::span<const ScreenPoint> polygon, Row row) {
    Outline outline;
    for (ScreenPoint point : polygon) outline.add({point, Ink(0)});
    const Range traced = trace(clip(outline));
    for (int y = traced.begin; y < traced.end; ++y) {
      const auto [begin, end] = spans_[std::size_t(y)];
      if (begin < end) row(y, begin, end);
    }
  }
  // What begin() was given, in whole pixels.
  Range rows() const { return rows_; }
  Range columns() const { return columns_; }
  Pixel* pixels(int y) const { return pixels_ + std::ptrdiff_t(y) * width_; }
  float* depths(int y);

 private:
  // Clipping adds at most one corner for each of its five planes.
  struct Outline {
    std::array<InkedPoint, 10> points;
    std::size_t count = 0;

    void add(const InkedPoint& point) { points[count++] = point; }
  };

  // Leaves the part in sight, divided by w; often nothing.
  std::span<const InkedPoint> clip(Outline& outline) const;
  // Leaves the columns of each row in `spans_`; polygons that share an edge neither overlap nor leave a gap.
  Range trace(std::span<const InkedPoint> outline);
  void fillTriangle(const std::array<InkedPoint, 3>& corners, Depth depth);

  Pixel* pixels_ = nullptr;
  int width_ = 0, height_ = 0;
  Range rows_, columns_;            // of the area
  std::vector<float> depths_;       // of the area's rows
  std::vector<char> isDepthClear_;  // of each of them
  std::vector<Range> spans_;
};

}  // namespace engine

// Part of the diorama painter: draws lines and strips with smooth edges.
#pragma once

#include "engine/draw/diorama_frame.h"

#include <optional>

namespace engine {

struct BandPoint {
  Vec3 middle{0};
  Vec3 half{0};   // from the middle to one edge
  Vec3 along{0};  // the strip's direction there
  Color color;
};

// Draws a strip through the points it is given, segment by segment. A strip thinner than a pixel becomes fainter
// instead of thinner.
class Band {
 public:
  struct Style {
    float nearer = 0;  // drawn as if this much nearer to the viewer, so that it covers the surface it lies on
    Depth depth = Depth::test;
  };

  Band(const DioramaFrame& frame, Style style) : frame_(frame), style_(style) {}
  void add(const BandPoint& point);
  // Smooths an open end: `way` is -1 before the first point and 1 after the last.
  void addEnd(const BandPoint& point, float way);

 private:
  // A cut across the strip: screen points from one transparent rim to the other.
  struct Profile {
    std::array<ScreenPoint, 4> points;
    Ink ink;
  };
  Profile profile(const BandPoint& point) const;

  const DioramaFrame& frame_;
  Style style_;
  std::optional<BandPoint> last_;
};

}  // namespace engine

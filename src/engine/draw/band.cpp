#include "engine/draw/band.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

// Lower limit of `slant`, so that a strip seen nearly edge-on doesn't spread over the whole screen.
constexpr float leastSlant = 0.02f;

}  // namespace

Band::Profile Band::profile(const BandPoint& point) const {
  const float distance = frame_.distance(point.middle);
  const ScreenPoint middle = frame_.point(point.middle) + frame_.nearer(distance, style_.nearer);
  // How the screen position changes with a step away from the middle.
  const auto onScreen = [&](ScreenPoint step) { return (Vec2(step) - Vec2(middle) / middle.w * step.w) / middle.w; };
  ScreenPoint half = frame_.direction(point.half);
  const Vec2 outward = onScreen(half), along = normalized(onScreen(frame_.direction(point.along)));
  // If the line from edge to edge isn't perpendicular to the strip on the screen, the strip is thinner than that line
  // is long.
  const float reach = length(outward);
  const float slant =
      std::max(std::abs(along.x * outward.y - along.y * outward.x) / std::max(reach, 1e-6f), leastSlant);
  const float pixels = 2 * reach * slant;
  const ScreenPoint halfPixel(outward / std::max(reach, 1e-6f) / slant / 2.f, 0, 0);
  if (pixels < 1) half = halfPixel * middle.w;
  const ScreenPoint one = middle - half, other = middle + half;
  return {{one - halfPixel * one.w, one + halfPixel * one.w, other - halfPixel * other.w, other + halfPixel * other.w},
          frame_.ink(point.color, distance) * std::min(pixels, 1.f)};
}

void Band::add(const BandPoint& point) {
  const std::optional<BandPoint> last = std::exchange(last_, point);
  if (!last) return;
  BandPoint from = *last, to = point;
  const float least = frame_.view.nearPlane;
  const float fromDistance = frame_.distance(from.middle) - least, toDistance = frame_.distance(to.middle) - least;
  if (fromDistance <= 0 && toDistance <= 0) return;
  if (fromDistance <= 0 || toDistance <= 0) {
    const float share = fromDistance / (fromDistance - toDistance);
    const BandPoint cut{lerp(from.middle, to.middle, share), lerp(from.half, to.half, share), from.along,
                        lerp(from.color, to.color, share)};
    (fromDistance <= 0 ? from : to) = cut;
  }
  const Profile start = profile(from), end = profile(to);
  for (std::size_t i = 0; i < 3; ++i) {
    const Ink left(i == 0 ? 0.f : 1.f), right(i == 2 ? 0.f : 1.f);
    const InkedPoint corners[] = {{start.points[i], start.ink * left},
                                  {start.points[i + 1], start.ink * right},
                                  {end.points[i + 1], end.ink * right},
                                  {end.points[i], end.ink * left}};
    frame_.raster.fill(corners, style_.depth);
  }
}

void Band::addEnd(const BandPoint& point, float way) {
  const float pixel = 1 / frame_.view.pixelsPerUnit(frame_.distance(point.middle));
  BandPoint end = point;
  end.middle += normalized(point.along) * (pixel * way);
  end.color.a = 0;
  add(end);
}

}  // namespace engine

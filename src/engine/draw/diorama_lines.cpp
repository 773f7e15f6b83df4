// Draws ribbons, and rings on the ground.
#include "engine/draw/band.h"
#include "engine/draw/diorama_frame.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Keeps lines at the same height as a page from being hidden by it through rounding.
constexpr float groundNearer = 0.15f;
constexpr float wideRing = 2.5f;  // larger rings have more segments, as corners would show

// Limits how far the strip reaches out at sharp corners, as a multiple of its width.
constexpr float longestMitre = 3;

// The unit direction across a ribbon that runs along `ahead`.
Vec3 sideways(const DioramaFrame& frame, const Ribbon& ribbon, Vec3 position, Vec3 ahead) {
  if (ribbon.onGround) return normalized(cross(axis::up, ahead));
  // Across both the line of sight and the ribbon, so that its broad side is turned to the viewer.
  return normalized(cross(frame.toward(position), ahead));
}

}  // namespace

void paintRibbon(const DioramaFrame& frame, const Ribbon& ribbon) {
  Band band(frame, {.nearer = ribbon.onGround ? groundNearer : 0});
  const std::span<const RibbonPoint> points = ribbon.points;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const Vec3 here = points[i].position;
    // The first point has no predecessor and borrows the next segment, so a ribbon needs at least
    // two points; the painter leaves out shorter ones.
    const Vec3 before = i > 0 ? here - points[i - 1].position : points[1].position - here;
    const Vec3 after = i + 1 < points.size() ? points[i + 1].position - here : before;
    const Vec3 one = sideways(frame, ribbon, here, before), other = sideways(frame, ribbon, here, after);
    const Vec3 middle = normalized(one + other);
    // At a bend, the strip must reach out further to keep its width along both segments: at a
    // right angle the dot product is 0.71 and the factor 1.41. The lower bound avoids a division
    // by zero where the ribbon turns back.
    const float mitre = std::min(1 / std::max(dot(middle, one), 1e-3f), longestMitre);
    // Both directions are normalized before adding, so that a long segment doesn't outweigh a
    // short one.
    const BandPoint point{here, middle * (points[i].width / 2 * mitre), normalized(before) + normalized(after),
                          points[i].color};
    if (i == 0) band.addEnd(point, -1);
    band.add(point);
    if (i + 1 == points.size()) band.addEnd(point, 1);
  }
}

void paintRing(const DioramaFrame& frame, const Ring& ring) {
  Band band(frame, {.nearer = groundNearer});
  const float degreesAPart = ring.radius > wideRing ? 2.5f : 7.5f;
  // A full circle gets 48 segments, or 144 if it is wide; a tiny angle still gets one.
  const int parts = std::max(int(std::abs(ring.angle) / degreesAPart), 1);
  // A full ring meets itself, as its last point repeats the first, so it needs no ends.
  const bool closed = std::abs(ring.angle) >= 360;
  // A ring wider than its radius would reach past its own centre.
  const float width = std::min(ring.width, ring.radius);
  for (int i = 0; i <= parts; ++i) {
    // The arc is centred on `yaw`: an angle of 90 runs from 45 before it to 45 after it.
    const float angle = ring.yaw + ring.angle * (float(i) / float(parts) - 0.5f);
    const Vec3 outward = aboutAxis(axis::up, angle) * axis::forward;
    // The band's middle lies half a width inside the radius, so its outer edge is exactly at the
    // radius.
    const BandPoint point{ring.center + outward * (ring.radius - width / 2), outward * (width / 2),
                          cross(axis::up, outward), ring.color};
    if (i == 0 && !closed) band.addEnd(point, -1);
    band.add(point);
    if (i == parts && !closed) band.addEnd(point, 1);
  }
}

}  // namespace engine

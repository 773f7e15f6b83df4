#include "engine/draw/camera_view.h"

#include <cmath>

namespace engine {

namespace {

// Caches the last result: it is called many times a frame, nearly always with the same angle.
float tangentOfHalf(float degrees) {
  thread_local float known = 0, tangent = 0;
  if (degrees != known) {
    known = degrees;
    tangent = std::tan(degrees * pi / 360);
  }
  return tangent;
}

}  // namespace

float CameraView::pixelsPerUnit(float distance) const {
  const float halfHeight = orthographicSize > 0 ? orthographicSize : tangentOfHalf(fieldOfView) * std::abs(distance);
  return viewport.height / 2 / std::max(halfHeight, 1e-6f);
}

Vec3 CameraView::toScreen(Vec3 world) const {
  const Vec3 seen = inverse(rotation) * (world - position);
  // Points behind a perspective camera are projected upside down.
  const float side = orthographicSize > 0 || seen.z >= 0 ? 1.f : -1.f;
  const float scale = pixelsPerUnit(seen.z) * side;
  return Vec3(viewport.center() + Vec2(seen) * scale, seen.z);
}

Vec3 CameraView::toWorld(Vec3 screen) const {
  const float side = orthographicSize > 0 || screen.z >= 0 ? 1.f : -1.f;
  const float scale = pixelsPerUnit(screen.z) * side;
  return position + rotation * Vec3((Vec2(screen) - viewport.center()) / scale, screen.z);
}

Ray CameraView::rayThrough(Vec2 screen) const {
  const Vec3 start = toWorld({screen.x, screen.y, nearPlane});
  if (orthographicSize > 0) return {start, rotation * axis::forward};
  return {start, normalized(start - position)};
}

}  // namespace engine

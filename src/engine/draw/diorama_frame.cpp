/*
 * Builds the world-to-screen matrix that the painting steps share during a frame, and turns
 * distances and colours into depths and inks. Depth runs from 1 at the near plane to 0 at the far
 * plane, so larger means nearer; the matrix, distance() and nearer() must agree on this. Fog
 * depends on the distance along the line of sight.
 */
#include "engine/draw/diorama_frame.h"

#include <cmath>

namespace engine {

namespace {

Mat4 screenMatrix(const CameraView& view, float pictureHeight) {
  const Vec2 center = view.viewport.center();
  // The viewport counts upward from the bottom, picture rows downward from the top; hence also the
  // negative vertical scale.
  const float down = pictureHeight - center.y;
  const float near = view.nearPlane, far = view.farPlane, range = far - near;
  // Matrix columns: what one unit to the right, up and ahead of the camera adds, then the camera's position.
  const bool level = view.orthographicSize > 0;
  const float scale = view.pixelsPerUnit(1);
  // In perspective, w becomes the distance and z / w the depth: with planes at 1 and 101, a point
  // at 2 gets 0.99 / 2 = 0.495.
  const Mat4 toScreen = level ? Mat4(Vec4(scale, 0, 0, 0), Vec4(0, -scale, 0, 0), Vec4(0, 0, -1 / range, 0),
                                     Vec4(center.x, down, far / range, 1))
                              : Mat4(Vec4(scale, 0, 0, 0), Vec4(0, -scale, 0, 0),
                                     Vec4(center.x, down, -near / range, 1), Vec4(0, 0, near * far / range, 0));
  const Quat back = inverse(view.rotation);
  return toScreen * Mat4(Vec4(back * axis::right, 0), Vec4(back * axis::up, 0), Vec4(back * axis::forward, 0),
                         Vec4(back * -view.position, 1));
}

Vec3 levelRight(const CameraView& view) {
  // The cross product vanishes when looking straight up or down, so the view's own right is used
  // then.
  const Vec3 right = normalized(cross(axis::up, view.rotation * axis::forward));
  return right == Vec3(0) ? view.rotation * axis::right : right;
}

Vec3 rgb(Color color) { return {color.r, color.g, color.b}; }

}  // namespace

// `pictureHeight` must be declared before `toScreen`, whose initializer reads it.
DioramaFrame::DioramaFrame(Raster& pixels, ShapeScratch& room, const CameraView& from, const Diorama& shown, int height)
    : raster(pixels),
      scratch(room),
      view(from),
      diorama(shown),
      sight(from.rotation * axis::forward),
      right(levelRight(from)),
      pictureHeight(float(height)),
      toScreen(screenMatrix(from, pictureHeight)) {}

float DioramaFrame::distance(const PlaneSlopes& plane, Vec2 pixel) const {
  // In perspective it is the inverse of the distance that changes evenly across the screen.
  if (view.orthographicSize <= 0) return 1 / plane.whole.at(pixel);
  return view.farPlane - plane.depth.at(pixel) * (view.farPlane - view.nearPlane);
}

ScreenPoint DioramaFrame::nearer(float distance, float by) const {
  const float range = view.farPlane - view.nearPlane;
  if (view.orthographicSize > 0) return {0, 0, by / range, 0};
  const float rest = std::max(distance - by, view.nearPlane);
  // This is added before the division by w, so it contains the distance as a factor. With planes
  // at 1 and 101, moving a point at 2 nearer by 1 adds 1.01 to 0.99, and 2 / 2 gives depth 1, as
  // at distance 1.
  return {0, 0, view.nearPlane * view.farPlane / range * by / rest, 0};
}

float DioramaFrame::fogAt(float distance) const {
  const Fog& fog = diorama.fog;
  return fog.end > fog.start ? clamp01((distance - fog.start) / (fog.end - fog.start)) : 0;
}

Ink DioramaFrame::ink(Color color, float distance) const {
  const float fog = fogAt(distance);
  color.a *= diorama.opacity;
  // Fog changes the colour but not the alpha, so distant things stay as opaque as near ones.
  return Ink(rgb(lerp(color, diorama.fog.color, fog)) * color.a, color.a);
}

PictureInk DioramaFrame::pictureInk(const Coloring& colors, float distance, float brightness) const {
  const float fog = fogAt(distance), clear = 1 - fog, flash = clamp01(colors.flash);
  const float fade = clamp01(colors.tint.a) * diorama.opacity;
  // `kept` scales the picture's own colours, `added` comes on top. A full flash leaves nothing of
  // the picture and adds white.
  const Vec3 kept = rgb(colors.tint) * (brightness * (1 - flash) * clear * fade);
  const Vec3 added = (rgb(colors.glow) + flash) * (clear * fade);
  const Vec3 inFog = rgb(diorama.fog.color) * (fog * fade);
  // Additive pictures have no alpha and get no fog colour: they only fade out, as fog added to the
  // background would brighten it.
  return {Ink(kept, colors.additive ? 0 : fade), colors.additive ? added : added + inFog};
}

float DioramaFrame::lightOn(Vec3 normal) const {
  // The light's direction is the way it travels, so a side facing it has a dot product of -1 and
  // gets 1; a side along it gets 0.5.
  return 0.5f - 0.5f * dot(normal, normalized(diorama.light.direction));
}

}  // namespace engine

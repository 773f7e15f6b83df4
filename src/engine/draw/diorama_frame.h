// Part of the diorama painter: data shared by all steps of drawing one frame.
#pragma once

#include "engine/draw/camera_view.h"
#include "engine/draw/diorama.h"
#include "engine/draw/raster.h"

#include <vector>

namespace engine {

// Buffers for drawing a shape, reused for the next one.
struct ShapeScratch {
  std::vector<Vec3> points;
  std::vector<char> facing;  // for each triangle, whether it faces the viewer
};

struct DioramaFrame {
  Raster& raster;
  ShapeScratch& scratch;
  const CameraView& view;
  const Diorama& diorama;
  Vec3 sight, right;  // the view's own directions, `right` kept level
  float pictureHeight;
  Mat4 toScreen;

  DioramaFrame(Raster& raster, ShapeScratch& scratch, const CameraView& view, const Diorama& diorama,
               int pictureHeight);

  ScreenPoint point(Vec3 world) const { return toScreen * Vec4(world, 1); }
  ScreenPoint direction(Vec3 world) const { return toScreen * Vec4(world, 0); }
  // The distance along the line of sight: of a point, or of a plane at a pixel.
  float distance(Vec3 world) const { return dot(world - view.position, sight); }
  float distance(const PlaneSlopes& plane, Vec2 pixel) const;
  // Returns the direction from the viewer to a point, of any length.
  Vec3 toward(Vec3 world) const { return view.orthographicSize > 0 ? sight : world - view.position; }
  // Returns what to add to a screen point so that it counts as `by` nearer in the depth test, without moving on the
  // screen.
  ScreenPoint nearer(float distance, float by) const;

  float fogAt(float distance) const;
  Ink ink(Color color, float distance) const;
  PictureInk pictureInk(const Coloring& colors, float distance, float brightness = 1) const;
  // Returns 0 for a side turned away from the light, up to 1 for one that faces it: paper shades softly.
  float lightOn(Vec3 normal) const;
};

void paintBackground(const DioramaFrame& frame);
void paintPage(const DioramaFrame& frame, const Page& page);
void paintShape(const DioramaFrame& frame, const Shape& shape);
void paintShadow(const DioramaFrame& frame, const Figure& figure);
void paintFigure(const DioramaFrame& frame, const Figure& figure);
void paintCard(const DioramaFrame& frame, const Card& card);
void paintMark(const DioramaFrame& frame, const Mark& mark);
void paintRibbon(const DioramaFrame& frame, const Ribbon& ribbon);
void paintRing(const DioramaFrame& frame, const Ring& ring);

}  // namespace engine

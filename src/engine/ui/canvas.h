// What interface elements are drawn on: a sheet 720 units high and as wide as the picture, its origin in the middle.
// One unit is one unit of the world.
#pragma once

#include "engine/ui/layout.h"

namespace engine {

class Camera;

// The same for all canvases: it follows the picture, whose size in pixels is told here and to the cameras.
void fitCanvases(Vec2 pixels);
Vec2 canvasSize();
// Between the picture's pixels, from the lower left, and the plane on which canvases stand.
Vec2 canvasPoint(Vec2 pixel);
Vec2 canvasPixel(Vec2 point);

// Children that have no place of their own: what draws itself, such as a panel, stands in the middle; a mere holder of
// others fills the canvas.
class Canvas : public Layout {
  COMPONENT(Canvas, Layout)

  int order() const { return order_; }
  void setOrder(int order) { order_ = order; }  // higher ones lie on top; 10000 above all
  // None: an overlay, above what all cameras see. Canvases stand where the interface's cameras look straight at them.
  Ref<Camera> camera() const { return camera_; }
  void setCamera(const Ref<Camera>& camera) { camera_ = camera; }

  void arrange(const Children& children, Rect area) const override;
  Vec2 sizeFor(const Rectangle& child, Vec2 room) const override;
  bool holds() const override { return false; }
  // Switched off, it hides with all that it holds.
  void prepare(Painter& painter) const override;
  bool letsPointerIn() const override { return isEnabled(); }
  void onEnabled() override;
  void onDisabled() override;

  FIELDS((order_, "order"))

 private:
  int order_ = 0;
  Ref<Camera> camera_;
};

// Those that show, the lowest first. One within another is drawn as a part of it.
std::vector<Ref<Canvas>> canvasesInOrder();

// How much shows of an element with all that it holds, and whether it takes the pointer.
class CanvasGroup : public Element {
  COMPONENT(CanvasGroup, Element)

  float alpha = 1;
  bool touch = true;
  FIELDS(alpha, touch)

  void prepare(Painter& painter) const override;
  bool letsPointerIn() const override { return touch; }
};

}  // namespace engine

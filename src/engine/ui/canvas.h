// Surface on which interface elements are drawn: 720 units high and as wide as the picture, with the origin in the
// middle. One unit is one unit of the world.
#pragma once

#include "engine/ui/layout.h"

namespace engine {

class Camera;

// Sets the size of the picture in pixels, for cameras and for all canvases, which have the same size.
void fitCanvases(Vec2 pixels);
Vec2 canvasSize();
// Convert between pixels of the picture, counted from the lower left, and points on the plane of the canvases.
Vec2 canvasPoint(Vec2 pixel);
Vec2 canvasPixel(Vec2 point);

// Canvas of a scene's screens. Children without a position are centred if they draw something, such as a panel; if they
// only hold other elements, they fill the canvas.
class Canvas : public Layout {
  COMPONENT(Canvas, Layout)

  int order() const { return order_; }
  void setOrder(int order) { order_ = order; }  // higher ones are drawn on top
  // The camera that draws the canvas. Null: an overlay, drawn above everything that cameras see. Canvases are in the
  // plane that the interface's cameras face.
  Ref<Camera> camera() const { return camera_; }
  void setCamera(const Ref<Camera>& camera) { camera_ = camera; }

  void arrange(const Children& children, Rect area) const override;
  Vec2 sizeFor(const Rectangle& child, Vec2 room) const override;
  bool fixesPositions() const override { return false; }
  // A disabled canvas hides itself and everything below it.
  void prepare(Painter& painter) const override;
  bool letsPointerIn() const override { return isEnabled(); }
  void onEnabled() override;
  void onDisabled() override;

  FIELDS((order_, "order"))

 private:
  int order_ = 0;
  Ref<Camera> camera_;
};

// Returns the visible canvases in drawing order. A canvas within another one is left out, as it is drawn as part of
// that.
std::vector<Ref<Canvas>> canvasesInOrder();

// Sets the opacity of an element with everything below it, and whether these take pointer events.
class CanvasGroup : public Element {
  COMPONENT(CanvasGroup, Element)

  float alpha = 1;
  bool touch = true;
  FIELDS(alpha, touch)

  void prepare(Painter& painter) const override;
  bool letsPointerIn() const override { return touch; }
};

}  // namespace engine

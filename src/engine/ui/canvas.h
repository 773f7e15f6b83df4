// What interface elements are drawn on: a sheet 720 units high and as wide as the picture, its origin in the middle.
// One unit is one unit of the world.
#pragma once

#include "engine/ui/layout.h"

namespace engine {

// The same for all of them; changes with the window.
Vec2 canvasSize();
void setCanvasSize(Vec2 size);

// Children without an anchor: what draws itself, such as a panel, stands in the middle; a mere holder of others fills
// the canvas.
class Canvas : public Layout {
  COMPONENT(Canvas, Layout)

  void arrange(const Children& children, Rect area) const override;
  bool holds() const override { return false; }
};

}  // namespace engine

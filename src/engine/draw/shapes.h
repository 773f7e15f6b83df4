// Shapes with smooth edges, made once for each size and look.
#pragma once

#include "engine/draw/bitmap.h"
#include "engine/draw/mask.h"

namespace engine {

// In pixels; `lineWidth` in quarters of them.
struct PanelShape {
  int radius = 0, lineWidth = 0, edgeHeight = 0, shadowSize = 0;
  Pixel fill = 0, line = 0, edge = 0, shadow = 0;

  bool operator==(const PanelShape&) const = default;
};
// The smallest panel of that look, to be stretched from its middle. The shadow lies round it, `shadowSize` on all
// sides.
const Bitmap& panelBitmap(const PanelShape& shape);

const Mask& discMask(int width, int height);

// Clears what lies outside the part of a turn that begins at `begin` degrees, clockwise from the top.
void keepSector(Bitmap& bitmap, Vec2 center, float begin, float sweep);

}  // namespace engine

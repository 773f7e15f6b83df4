// Shapes with smooth edges, cached for each size and look.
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
// Returns the smallest panel of that look; its middle row and column are meant to be stretched. On all sides,
// `shadowSize` pixels are left for the shadow.
const Bitmap& panelBitmap(const PanelShape& shape);

const Mask& discMask(int width, int height);

// Clears what lies outside a sector, which starts at `begin` and spans `sweep`; in degrees, clockwise from the top.
void keepSector(Bitmap& bitmap, Vec2 center, float begin, float sweep);

}  // namespace engine

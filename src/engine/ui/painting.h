// Draws the interface.
#pragma once

#include <cstdint>

namespace engine {

class Painter;

// All overlays, the lowest first.
void drawOverlays(Painter& painter);
// What the interface's camera has to draw: the canvases that are no overlays, as far as their objects lie on these
// layers (a bit each).
void drawCameraCanvases(Painter& painter, std::uint32_t layers);

}  // namespace engine

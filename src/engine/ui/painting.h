// Draws what the player sees: the world, and the interface over it.
#pragma once

namespace engine {

class Painter;

// The cameras that look at the world and the effects on it; then each camera that has canvases, which lie between its
// background and its things; then the overlays.
void drawPicture(Painter& painter);
void drawOverlays(Painter& painter);

}  // namespace engine

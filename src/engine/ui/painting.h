// Draws what the player sees: the world, and the interface over it.
#pragma once

#include "engine/base/math.h"

namespace engine {

class Painter;
class SceneObject;

// Where an area of an element lies on the canvas, upright also when the element is turned.
Rect boundsOf(const SceneObject& object, Rect area);

// The cameras that look at the world and the effects on it; then each camera that has canvases, which lie between its
// background and its things; then the overlays.
void drawPicture(Painter& painter);
void drawOverlays(Painter& painter);

}  // namespace engine

// Draws the picture: the world, and the interface above it.
#pragma once

#include "engine/base/math.h"

namespace engine {

class Painter;
class SceneObject;

// Converts an area of an element to canvas coordinates. If the element is rotated, this is the bounding box.
Rect boundsOf(const SceneObject& object, Rect area);

// Draws in this order: the cameras of the world and the screen effects; each camera that has canvases, with these
// between its background and its objects; the overlays, which are canvases without a camera.
void drawPicture(Painter& painter);
void drawOverlays(Painter& painter);

}  // namespace engine

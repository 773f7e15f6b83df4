// Positions held items and glued pieces in the plane of a paper figure.
#pragma once

#include "engine/draw/camera_view.h"
#include "engine/draw/diorama.h"

namespace engine {

// Returns a copy of `whole`, without a shadow, whose feet are at `spot`: a point in the plane of `whole`, measured to
// the right of its feet and above them while it stands upright.
Figure standingOn(const Figure& whole, Vec2 spot, const CameraView& view);

}  // namespace engine

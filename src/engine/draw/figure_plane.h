// Things that lie in the plane of a paper figure.
#pragma once

#include "engine/draw/camera_view.h"
#include "engine/draw/diorama.h"

namespace engine {

// The same figure, without a shadow, with its feet on a spot of `whole`: so far to the right of its feet and above them
// when it stands at rest.
Figure standingOn(const Figure& whole, Vec2 spot, const CameraView& view);

}  // namespace engine

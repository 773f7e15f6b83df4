// A camera's position and projection. Converts points between world and screen.
#pragma once

#include "engine/base/math.h"

namespace engine {

// Screen points are pixels from the lower left of the whole picture; pixel centres lie at halves.
struct CameraView {
  Vec3 position{0};
  Quat rotation = noRotation;
  float fieldOfView = 60;      // vertical, in degrees
  float orthographicSize = 0;  // half the height in sight, in world units; 0: perspective
  float nearPlane = 0.1f, farPlane = 1000;
  Rect viewport{0, 0, 1280, 720};

  // The screen point's z is the distance along the line of sight, negative behind the camera.
  Vec3 toScreen(Vec3 world) const;
  Vec3 toWorld(Vec3 screen) const;
  // The ray starts on the near plane; its direction has unit length.
  Ray rayThrough(Vec2 screen) const;

  // Pixels that one world unit covers at a distance along the line of sight.
  float pixelsPerUnit(float distance) const;
};

}  // namespace engine

// A developer's mouse in the editors.
#pragma once

#include "engine/device/input.h"
#include "engine/view/camera.h"

// Takes effect over the next three frames.
inline void pressGround(float x, float z) {
  const engine::Vec2 pixel(engine::Camera::main()->toScreen({x, 0, z}));
  engine::input().feedPointerDown(pixel);
  engine::input().feedPointerUp(pixel);
}

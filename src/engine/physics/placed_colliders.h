// All active colliders as they stand in the world. Only the physics folder uses this.
#pragma once

#include <span>

#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"

namespace engine {

struct PlacedCollider {
  Collider* collider;
  SceneObject* object;
  Solid solid{};
  float reach = 0;  // from its centre to its farthest point
  std::uint32_t transformVersion = 0;
  bool stale = true;
};

// Returns all active colliders, in the order of becoming active, at their current positions.
std::span<const PlacedCollider> placedColliders();

}  // namespace engine

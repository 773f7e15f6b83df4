// Physics queries: all colliders that a sphere or a ray meets, at their current positions. Disabled colliders and
// layers outside the mask are never found.
//
//   for (const Hit& hit : sphereCast(position, 0.5f, forward, 10)) ...
#pragma once

#include <limits>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/scene/layers.h"

namespace engine {

struct Hit {
  Ref<Collider> collider;
  float distance;  // that the sphere or ray has gone; 0 for what it touches at its start
};

// Both return hits by distance; at equal distances, in the order in which the colliders became active. The direction
// may have any length.
std::vector<Hit> sphereCast(Vec3 origin, float radius, Vec3 direction, float length, LayerMask layers = queryLayers);
std::vector<Hit> rayCast(const Ray& ray, float length = std::numeric_limits<float>::infinity(),
                         LayerMask layers = queryLayers);
// Returns the colliders that the sphere touches, in the order in which they became active.
std::vector<Ref<Collider>> overlapSphere(Vec3 center, float radius, LayerMask layers = queryLayers);

}  // namespace engine

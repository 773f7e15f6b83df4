#include "engine/physics/queries.h"

#include <algorithm>

#include "engine/physics/placed_colliders.h"

namespace engine {

std::vector<Hit> sphereCast(Vec3 origin, float radius, Vec3 direction, float length, LayerMask layers) {
  std::vector<Hit> hits;
  const Vec3 along = normalized(direction);
  length = std::max(length, 0.f);  // a length below 0 still finds the colliders touched at the start
  for (const PlacedCollider& p : placedColliders()) {
    // Quick test with the sphere around the whole collider: most are far away.
    const Vec3 toCenter = p.solid.center - origin;
    const Vec3 beside = toCenter - along * std::clamp(dot(toCenter, along), 0.f, length);
    const float reach = radius + p.reach;
    if (lengthSquared(beside) > reach * reach || !isIn(layers, p.object->layer)) continue;
    const std::optional<float> distance = p.solid.cast(origin, radius, along, length);
    if (!distance) continue;
    const auto place =
        std::upper_bound(hits.begin(), hits.end(), *distance, [](float d, const Hit& hit) { return d < hit.distance; });
    hits.insert(place, {p.collider, *distance});
  }
  return hits;
}

std::vector<Hit> rayCast(const Ray& ray, float length, LayerMask layers) {
  return sphereCast(ray.origin, 0, ray.direction, length, layers);
}

std::vector<Ref<Collider>> overlapSphere(Vec3 center, float radius, LayerMask layers) {
  std::vector<Ref<Collider>> found;
  for (const PlacedCollider& p : placedColliders()) {
    const float reach = radius + p.reach;
    if (lengthSquared(p.solid.center - center) > reach * reach || !isIn(layers, p.object->layer)) continue;
    if (p.solid.gapFrom(center).distance <= radius) found.push_back(p.collider);
  }
  return found;
}

}  // namespace engine

#include "engine/physics/collider.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/placed_colliders.h"

namespace engine {

REGISTER(Collider)
REGISTER(SphereCollider)
REGISTER(CapsuleCollider)
REGISTER(BoxCollider)
REGISTER(RoundWall)

namespace {

std::vector<PlacedCollider> placed;

auto entryOf(const Collider& collider) {
  return std::find_if(placed.begin(), placed.end(), [&](const PlacedCollider& p) { return p.collider == &collider; });
}

}  // namespace

std::span<const PlacedCollider> placedColliders() {
  for (PlacedCollider& p : placed) {
    const std::uint32_t transformVersion = p.object->transformVersion();
    if (transformVersion == p.transformVersion && !p.stale) continue;
    p.solid = p.collider->solid();
    p.reach = length(p.solid.half) + p.solid.radius;
    p.transformVersion = transformVersion;
    p.stale = false;
  }
  return placed;
}

void Collider::onEnabled() { placed.push_back({this, &object()}); }

void Collider::onDisabled() {
  if (const auto entry = entryOf(*this); entry != placed.end()) placed.erase(entry);
}

void Collider::reshaped() {
  if (const auto entry = entryOf(*this); entry != placed.end()) entry->stale = true;
}

Solid Collider::placedSolid() const {
  const Quat rotation = object().rotation();
  Solid solid;
  solid.center = object().toWorld(center_);
  solid.axes = {rotation * axis::right, rotation * axis::up, rotation * axis::forward};
  return solid;
}

Solid SphereCollider::solid() const {
  const Vec3 scale = glm::abs(object().scale());
  Solid solid = placedSolid();
  solid.radius = radius_ * std::max({scale.x, scale.y, scale.z});
  return solid;
}

Solid CapsuleCollider::solid() const {
  const Vec3 scale = glm::abs(object().scale());
  Solid solid = placedSolid();
  solid.radius = radius_ * std::max(scale.x, scale.z);
  solid.half.y = std::max(height_ * scale.y / 2 - solid.radius, 0.f);
  return solid;
}

Solid BoxCollider::solid() const {
  Solid solid = placedSolid();
  solid.half = size_ * glm::abs(object().scale()) / 2.f;
  solid.hollow = hollow_;
  return solid;
}

Solid RoundWall::solid() const {
  const Vec3 scale = glm::abs(object().scale());
  const float radius = radius_ * std::max(scale.x, scale.z);
  Solid solid = placedSolid();
  solid.half = {radius, height_ * scale.y / 2, radius};
  solid.hollow = solid.round = true;
  return solid;
}

}  // namespace engine

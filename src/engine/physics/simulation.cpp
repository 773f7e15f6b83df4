#include "engine/physics/simulation.h"

#include <algorithm>

#include "engine/physics/body.h"
#include "engine/physics/contact.h"
#include "engine/physics/placed_colliders.h"
#include "engine/scene/active_list.h"
#include "engine/scene/clock.h"
#include "engine/scene/layers.h"
#include "engine/scene/lifecycle.h"

namespace engine {

REGISTER(Body)

namespace {

constexpr Vec3 fall{0, -9.81f, 0};
// Tolerance, so that things at rest against each other touch in spite of rounding.
constexpr float contactMargin = 0.01f;

ActiveList<Body> bodies;
std::vector<const Body*> bodyBySlot;  // by the slot of its object

const Body* bodyOf(const SceneObject& object) {
  for (const SceneObject* o = &object; o; o = o->parent().get())
    if (o->slot() < bodyBySlot.size() && bodyBySlot[o->slot()]) return bodyBySlot[o->slot()];
  return nullptr;
}

// All colliders, and for each the body that carries it: nullptr for scenery.
struct CurrentColliders {
  std::span<const PlacedCollider> colliders;
  std::vector<const Body*> carriers;
  bool isCurrent = false;  // whether this is up to date in the current step; most bodies stand still and don't need it

  void update() {
    isCurrent = true;
    colliders = placedColliders();
    carriers.clear();
    for (const PlacedCollider& p : colliders) carriers.push_back(bodyOf(*p.object));
  }
};
CurrentColliders around;

// A moving body counts as an upright capsule.
struct Mover {
  Vec3 center;
  float radius;
  float halfLine;
  int layer;
};

std::optional<Solid::Stop> firstStop(const Mover& mover, Vec3 direction, float distance) {
  std::optional<Solid::Stop> first;
  for (std::size_t i = 0; i < around.colliders.size(); ++i) {
    const PlacedCollider& p = around.colliders[i];
    if (around.carriers[i] || p.collider->trigger || !layersMeet(mover.layer, p.object->layer)) continue;
    const float within = first ? first->distance : distance;
    if (const auto stop = p.solid.grownBy(mover.halfLine).stop(mover.center, mover.radius, direction, within))
      first = stop;
  }
  return first;
}

std::optional<Mover> moverOf(const Body& body) {
  for (std::size_t i = 0; i < around.colliders.size(); ++i) {
    const PlacedCollider& p = around.colliders[i];
    if (around.carriers[i] != &body || p.collider->trigger) continue;
    const Bounds bounds = p.solid.bounds();
    const float radius = std::min(bounds.extents.x, bounds.extents.z);
    return Mover{bounds.center, radius, std::max(bounds.extents.y - radius, 0.f), p.object->layer};
  }
  return {};
}

Vec3 freeOf(int frozen, Vec3 v) {
  if (frozen & Body::PositionX) v.x = 0;
  if (frozen & Body::PositionY) v.y = 0;
  if (frozen & Body::PositionZ) v.z = 0;
  return v;
}

bool touch(std::size_t i, std::size_t j) {
  if (around.carriers[i] == around.carriers[j]) return false;  // both without a body, or parts of the same
  const PlacedCollider &a = around.colliders[i], &b = around.colliders[j];
  const float reach = a.reach + b.reach + contactMargin;
  return lengthSquared(a.solid.center - b.solid.center) <= reach * reach &&
         layersMeet(a.object->layer, b.object->layer) && a.solid.touches(b.solid, contactMargin);
}

void tell(const Contact& contact) {
  // An earlier handler may have removed or disabled either.
  if (contact.own && contact.other && contact.own->activeAndEnabled() && contact.other->activeAndEnabled())
    Lifecycle::tellContact(contact.own->object(), contact);
}

}  // namespace

void Body::onEnabled() {
  bodies.join(*this);
  if (bodyBySlot.size() <= object().slot()) bodyBySlot.resize(object().slot() + 256);
  bodyBySlot[object().slot()] = this;
}

void Body::onDisabled() {
  bodies.leave(*this);
  bodyBySlot[object().slot()] = nullptr;
}

void Simulation::moveBodies() {
  around.isCurrent = false;
  bodies.walk([](Body& body) { move(body); });
}

void Simulation::move(Body& body) {
  constexpr float step = Clock::physicsStep;
  const Vec3 force = std::exchange(body.force_, Vec3(0));
  if (body.kinematic) return;
  if (body.gravity) body.velocity += fall * step;
  if (body.mass > 0) body.velocity += force * (step / body.mass);
  body.velocity = freeOf(body.frozen, body.velocity);
  Vec3 motion = body.velocity * step;
  if (motion == Vec3(0)) return;

  if (!around.isCurrent) around.update();
  if (std::optional<Mover> mover = moverOf(body)) {
    const Vec3 start = mover->center;
    for (int walls = 0; walls < 4; ++walls) {  // slides along one wall into the next
      const float distance = length(motion);
      if (distance < 1e-6f) break;
      const std::optional<Solid::Stop> stop = firstStop(*mover, motion / distance, distance);
      const float share = stop ? stop->distance / distance : 1;
      mover->center += motion * share;
      if (!stop) break;
      const auto along = [&](Vec3 v) {
        return freeOf(body.frozen, v - stop->away * std::min(dot(v, stop->away), 0.f));
      };
      motion = along(motion * (1 - share));
      body.velocity = along(body.velocity);
    }
    motion = mover->center - start;
  }
  body.object().setPosition(body.object().position() + motion);
}

void Simulation::tellContacts() {
  static std::vector<std::pair<Contact, Contact>> contacts;
  contacts.clear();
  around.update();
  const auto hears = [](std::size_t i) { return around.colliders[i].object->handlesContacts(); };
  for (std::size_t i = 0; i < around.colliders.size(); ++i) {
    if (!hears(i)) continue;
    for (std::size_t j = 0; j < around.colliders.size(); ++j) {
      const bool metAlready = j < i && hears(j);
      if (j == i || metAlready || !touch(i, j)) continue;
      const PlacedCollider &a = around.colliders[i], &b = around.colliders[j];
      contacts.push_back({{a.collider, b.collider, b.object}, {b.collider, a.collider, a.object}});
    }
  }
  for (const auto& [one, other] : contacts) {
    tell(one);
    tell(other);
  }
}

}  // namespace engine

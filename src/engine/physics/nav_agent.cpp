#include "engine/physics/nav_agent.h"

#include <algorithm>

#include "engine/physics/avoidance.h"
#include "engine/physics/floor.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/physics/placed_colliders.h"
#include "engine/scene/active_list.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Floor)
REGISTER(NavAgent)
REGISTER(NavObstacle)

namespace {

constexpr float edge = 0.5f;          // agents keep this distance from the end of the floor
constexpr float extraHeight = 2;      // added to the distances below in height, as an agent can be in the air
constexpr float beside = 1;           // an agent so near to the floor stands on it
constexpr float nearDestination = 8;  // a destination off the floor means the nearest place within this distance
constexpr float sidestep = 0.3f;      // share of an agent's speed when it steps aside

const Floor* floor = nullptr;
ActiveList<NavAgent> agents;
ActiveList<NavObstacle> navObstacles;
float widest = 0;  // largest radius of an obstacle

std::vector<Obstacle> obstacles;

Vec2 fromAbove(Vec3 v) { return {v.x, v.z}; }

// Returns the nearest place where an agent can stand. There must be a floor.
Vec3 placeOnFloor(Vec3 point) {
  const Vec3 middle = floor->object().position();
  const Vec3 half = Vec3(floor->size.x / 2 - edge, 0, floor->size.y / 2 - edge);
  if (!floor->round) return glm::clamp(point, middle - half, middle + half);
  const Vec3 fromMiddle(point.x - middle.x, 0, point.z - middle.z);
  const float away = length(fromMiddle);
  return away > half.x ? middle + fromMiddle * (half.x / away) : Vec3(point.x, middle.y, point.z);
}

// The same, but nullopt if there is no floor, or the place is farther away than `within`.
std::optional<Vec3> placeNear(Vec3 point, float within) {
  if (!floor) return {};
  const Vec3 place = placeOnFloor(point), away = glm::abs(point - place);
  const bool isNear = std::max(away.x, away.z) <= within && away.y <= within + extraHeight;
  return isNear ? std::optional(place) : std::nullopt;
}

// Colliders that are rooms. The floor may extend beyond their walls, through which a crowd must not push an agent.
std::vector<Solid> rooms;
bool isWalled(Vec3 place, float radius, Vec2 way, float step) {
  return std::ranges::any_of(
      rooms, [&](const Solid& room) { return room.stop(place, radius, {way.x, 0, way.y}, step).has_value(); });
}

// Returns the obstacles that touch a circle with radius `reach`; valid until the next call.
Obstacles obstaclesAround(Vec2 here, float reach) {
  static std::vector<const Obstacle*> near;
  near.clear();
  for (const Obstacle& obstacle : obstacles)
    if (const float farthest = reach + obstacle.radius; lengthSquared(obstacle.center - here) < farthest * farthest)
      near.push_back(&obstacle);
  return near;
}

}  // namespace

void Floor::onEnabled() { floor = this; }
void Floor::onDisabled() {
  if (floor == this) floor = nullptr;
}

void NavObstacle::onEnabled() { navObstacles.join(*this); }
void NavObstacle::onDisabled() { navObstacles.leave(*this); }

void NavAgent::onEnabled() { agents.join(*this); }
void NavAgent::onDisabled() {
  agents.leave(*this);
  hasPath_ = false;
  velocity = Vec3(0);
}

void NavAgent::walkAll() {
  obstacles.clear();
  navObstacles.walk([](const NavObstacle& o) {
    const Vec3 scale = o.object().scale();
    const float reach = o.radius * std::max(scale.x, scale.z);
    obstacles.push_back({&o.object(), fromAbove(o.object().toWorld(o.center)), reach, Vec2(0), 0});
  });
  const std::size_t first = obstacles.size();
  agents.walk([](const NavAgent& a) {
    obstacles.push_back({&a.object(), fromAbove(a.object().position()), a.radius, fromAbove(a.velocity), a.priority});
  });
  widest = 0;
  for (const Obstacle& obstacle : obstacles) widest = std::max(widest, obstacle.radius);
  rooms.clear();
  if (obstacles.size() > first)
    for (const PlacedCollider& p : placedColliders())
      if (p.solid.hollow) rooms.push_back(p.solid);
  std::size_t i = first;
  agents.walk([&i](NavAgent& a) {
    a.walk(gameClock().frameTime);
    if (a.stopped && a.hasPath_) a.stepAside(gameClock().frameTime);
    obstacles[i].center = fromAbove(a.object().position());
    obstacles[i++].velocity = fromAbove(a.velocity);
  });
}

bool NavAgent::isOnFloor() { return activeAndEnabled() && settle(); }

// Takes over a position that other code has written. Returns false if it isn't on the floor.
bool NavAgent::settle() {
  const Vec3 position = object().position();
  if (position != lastPosition_) isPlaced_ = false;
  lastPosition_ = position;
  return placeNear(position, beside).has_value();
}

bool NavAgent::setDestination(Vec3 point) {
  if (!isOnFloor()) return false;
  const std::optional<Vec3> place = placeNear(point, nearDestination);
  hasPath_ = place.has_value();
  if (!place) return false;
  destination_ = point;
  goal_ = fromAbove(*place);
  return true;
}

bool NavAgent::warp(Vec3 point) {
  if (!activeAndEnabled()) return false;
  const std::optional<Vec3> place = placeNear(point, nearDestination);
  if (!place) return false;
  hasPath_ = false;
  velocity = Vec3(0);
  object().setPosition(*place);
  return settle();
}

void NavAgent::walk(float seconds) {
  if (!hasPath_ || stopped || seconds <= 0 || !settle()) {
    velocity = Vec3(0);
    return;
  }
  const Vec2 here = fromAbove(lastPosition_), straight = normalized(goal_ - here);
  const Walker walker{&object(), here, goal_, radius, priority};
  const Obstacles near = obstaclesAround(here, std::min(sight, distance(here, goal_)) + 2 * radius + widest);
  const bool isPressed = keepApart(walker, straight, near) != straight;
  squeezes_ = squeezes_ && isPressed;

  bool isStuck = false;
  const auto go = [&](Vec2 way) {
    velocity = Vec3(way.x, 0, way.y) * speed;
    Vec2 step = fromAbove(velocity) * seconds;
    if (way == straight && length(step) >= distance(goal_, here)) step = goal_ - here;  // not beyond the goal
    const Vec2 reached = moved(step);
    isStuck = distance(reached, here) < length(step) / 2;
    return reached;
  };
  const auto goRound = [&] { return go(keepApart(walker, detour(walker, straight, near, side_), near)); };

  Vec2 reached = squeezes_ ? go(straight) : goRound();
  // Stuck at the edge of the floor: tries the other way round the obstacle first, then straight through the crowd.
  if (isStuck && side_ != 0) {
    side_ = -side_;
    reached = goRound();
  }
  if (isStuck && isPressed) {
    squeezes_ = true;
    reached = go(straight);
  }
  turn(velocity, seconds);
  stand(reached);
  if (distance(reached, goal_) > 0.01f) return;
  hasPath_ = false;
  velocity = Vec3(0);
}

// Makes room for agents that stand too close, unless other code moves this agent or holds it above the floor.
void NavAgent::stepAside(float seconds) {
  const bool rests = object().position() == lastPosition_;
  if (!settle() || !rests || seconds <= 0) return;
  const Vec2 here = fromAbove(lastPosition_);
  const Obstacles near = obstaclesAround(here, radius);
  if (near.size() == 1 && near.front()->object == &object()) return;
  const Vec2 facing = normalized(fromAbove(object().forward()));
  const Vec2 way = makeRoom({&object(), here, goal_, radius, priority}, facing, near);
  if (way == Vec2(0)) return;
  const float step = speed * sidestep * seconds;
  const bool isLifted = !isPlaced_ && lastPosition_.y > placeOnFloor(lastPosition_).y + 0.01f;
  if (isLifted || isWalled(lastPosition_, radius, way, step)) return;
  stand(moved(way * step));
}

// Returns where a step leads; it ends at the edge of the floor.
Vec2 NavAgent::moved(Vec2 step) const { return fromAbove(placeOnFloor(lastPosition_ + Vec3(step.x, 0, step.y))); }

void NavAgent::stand(Vec2 place) {
  object().setPosition({place.x, placeOnFloor(lastPosition_).y, place.y});
  lastPosition_ = object().position();
  isPlaced_ = true;
}

void NavAgent::turn(Vec3 direction, float seconds) {
  const Quat now = object().rotation();
  const float angle = angleBetween(now * axis::forward, direction);
  if (angularSpeed <= 0 || angle < 0.1f) return;
  object().setRotation(slerp(now, lookAlong(direction, now), angularSpeed * seconds / angle));
}

}  // namespace engine

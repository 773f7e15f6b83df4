#include "engine/physics/nav_agent.h"

#include <DetourPathCorridor.h>

#include <algorithm>

#include "engine/physics/detour.h"
#include "engine/physics/nav_mesh.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/scene/active_list.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(NavAgent)

namespace {

constexpr int longestPath = 64;       // polygons
constexpr float beside = 1;           // who stands so near to the mesh stands on it
constexpr float nearDestination = 8;  // a destination off the mesh means the nearest spot within this

ActiveList<NavAgent> agents;
ActiveList<NavObstacle> obstacles;
std::vector<Hurdle> hurdles;

Vec2 fromAbove(Vec3 v) { return {v.x, v.z}; }

}  // namespace

struct NavAgent::Corridor : dtPathCorridor {
  Corridor() { init(longestPath); }
};

NavAgent::NavAgent() = default;
NavAgent::~NavAgent() = default;

void NavObstacle::onEnabled() { obstacles.join(*this); }
void NavObstacle::onDisabled() { obstacles.leave(*this); }

void NavAgent::onEnabled() { agents.join(*this); }
void NavAgent::onDisabled() {
  agents.leave(*this);
  hasPath_ = false;
  velocity = Vec3(0);
}

void NavAgent::walkAll() {
  hurdles.clear();
  obstacles.walk([](const NavObstacle& o) {
    const Vec3 scale = o.object().scale();
    const float radius = o.radius * std::max(scale.x, scale.z);
    hurdles.push_back({&o.object(), fromAbove(o.object().toWorld(o.center)), radius, Vec2(0), 0});
  });
  const std::size_t first = hurdles.size();
  agents.walk([](const NavAgent& a) {
    hurdles.push_back({&a.object(), fromAbove(a.object().position()), a.radius, fromAbove(a.velocity), a.priority});
  });
  std::size_t i = first;
  agents.walk([&i](NavAgent& a) {
    a.walk(clock().frameTime);
    hurdles[i].center = fromAbove(a.object().position());
    hurdles[i++].velocity = fromAbove(a.velocity);
  });
}

bool NavAgent::isOnMesh() { return activeAndEnabled() && settle(); }

// Follows a position that somebody else has written, and a new mesh. False when there is no floor.
bool NavAgent::settle() {
  NavMesh& mesh = NavMesh::current();
  const Vec3 position = object().position();
  if (position == stands_ && mesh_ == mesh.version()) return onMesh_;
  const std::optional<NavMesh::Spot> spot = mesh.nearest(position, beside);
  mesh_ = mesh.version();
  stands_ = position;
  onMesh_ = spot.has_value();
  if (!onMesh_) return false;
  if (!corridor_) corridor_ = std::make_unique<Corridor>();
  corridor_->reset(spot->polygon, &spot->position.x);
  if (hasPath_) setDestination(destination_);
  return true;
}

bool NavAgent::setDestination(Vec3 point) {
  if (!isOnMesh()) return false;
  NavMesh& mesh = NavMesh::current();
  const std::optional<NavMesh::Spot> goal = mesh.nearest(point, nearDestination);
  const dtPolyRef start = corridor_->getFirstPoly();
  dtPolyRef path[longestPath];
  int count = 0;
  if (goal)
    mesh.query().findPath(start, goal->polygon, corridor_->getPos(), &goal->position.x, &mesh.filter(), path, &count,
                          longestPath);
  hasPath_ = count > 0;
  if (!hasPath_) return false;
  destination_ = point;
  corridor_->setCorridor(&goal->position.x, path, count);
  return true;
}

bool NavAgent::warp(Vec3 point) {
  if (!activeAndEnabled()) return false;
  const std::optional<NavMesh::Spot> spot = NavMesh::current().nearest(point, nearDestination);
  if (!spot) return false;
  hasPath_ = false;
  velocity = Vec3(0);
  object().setPosition({spot->position.x, NavMesh::current().heightAt(point), spot->position.z});
  return settle();
}

void NavAgent::walk(float seconds) {
  if (!hasPath_ || stopped || seconds <= 0 || !settle()) {
    velocity = Vec3(0);
    return;
  }
  NavMesh& mesh = NavMesh::current();
  Vec3 corners[2];
  unsigned char flags[2];
  dtPolyRef polygons[2];
  const int count = corridor_->findCorners(&corners[0].x, flags, polygons, 2, &mesh.query(), &mesh.filter());
  const Vec2 here = fromAbove(stands_);
  const Vec2 goal(corridor_->getTarget()[0], corridor_->getTarget()[2]);
  const Vec2 corner = count > 0 ? fromAbove(corners[0]) : goal;

  const Vec2 straight = normalized(corner - here);
  const Vec2 way = detour({&object(), here, goal, radius, priority}, straight, hurdles, side_);
  const Vec2 change = way * speed - fromAbove(velocity);
  const float most = acceleration * seconds;
  const Vec2 now = fromAbove(velocity) + (length(change) > most ? normalized(change) * most : change);
  Vec2 step = now * seconds;
  // Nobody overshoots a corner.
  const float left = distance(corner, here);
  if (way == straight && length(step) >= left) step = corner - here;

  const Vec3 wanted(here.x + step.x, corridor_->getPos()[1], here.y + step.y);
  corridor_->movePosition(&wanted.x, &mesh.query(), &mesh.filter());
  Vec3 reached(corridor_->getPos()[0], stands_.y, corridor_->getPos()[2]);
  reached.y = mesh.heightAt(reached);
  // Against the edge of the floor: the other way round may lead on.
  if (side_ != 0 && distance(fromAbove(reached), here) < length(step) / 2) side_ = -side_;

  velocity = {now.x, 0, now.y};
  turn(velocity, seconds);
  object().setPosition(reached);
  stands_ = object().position();
  if (distance(fromAbove(reached), goal) < 0.01f) {
    hasPath_ = false;
    velocity = Vec3(0);
  }
}

void NavAgent::turn(Vec3 direction, float seconds) {
  const Quat now = object().rotation();
  const float angle = angleBetween(now * axis::forward, direction);
  if (angularSpeed <= 0 || angle < 0.1f) return;
  object().setRotation(slerp(now, lookAlong(direction, now), angularSpeed * seconds / angle));
}

}  // namespace engine

#include "engine/physics/nav_agent.h"

#include <DetourPathCorridor.h>

#include <algorithm>

#include "engine/physics/detour.h"
#include "engine/physics/nav_mesh.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/physics/placed_colliders.h"
#include "engine/scene/active_list.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(NavAgent)
REGISTER(NavObstacle)

namespace {

constexpr int longestPath = 64;       // polygons
constexpr float beside = 1;           // who stands so near to the mesh stands on it
constexpr float nearDestination = 8;  // a destination off the mesh means the nearest spot within this
constexpr float sidestep = 0.3f;      // of its speed

ActiveList<NavAgent> agents;
ActiveList<NavObstacle> obstacles;
float widest = 0;  // radius of a hurdle

std::vector<Hurdle> hurdles;

Vec2 fromAbove(Vec3 v) { return {v.x, v.z}; }

// The floor may go on behind a room's wall, through which a crowd must not push anybody.
std::vector<Solid> rooms;
bool isWalled(Vec3 place, float radius, Vec2 way, float step) {
  return std::ranges::any_of(
      rooms, [&](const Solid& room) { return room.stop(place, radius, {way.x, 0, way.y}, step).has_value(); });
}

// Those that come within reach of a circle there; valid until the next call.
Hurdles hurdlesAround(Vec2 here, float reach) {
  static std::vector<const Hurdle*> near;
  near.clear();
  for (const Hurdle& h : hurdles)
    if (const float farthest = reach + h.radius; lengthSquared(h.center - here) < farthest * farthest)
      near.push_back(&h);
  return near;
}

}  // namespace

// The polygons from where the agent stands to where it goes.
struct NavAgent::Corridor : dtPathCorridor {
  Corridor() { init(longestPath); }

  Vec2 goal() const { return {getTarget()[0], getTarget()[2]}; }
  void begin(dtPolyRef polygon, Vec3 place) {
    reset(polygon, &place.x);
    end_.reset();
  }
  void lead(Vec3 to, const dtPolyRef* path, int count) {
    setCorridor(&to.x, path, count);
    end_.reset();
  }
  // Where the straight way ends.
  Vec2 nextCorner(NavMesh& mesh) {
    if (getPathCount() == 1) return endWithin(mesh);
    Vec3 corners[2];
    unsigned char flags[2];
    dtPolyRef polygons[2];
    const int count = findCorners(&corners[0].x, flags, polygons, 2, &mesh.query(), &mesh.filter());
    return count > 0 ? fromAbove(corners[0]) : goal();
  }
  // As far as the floor reaches.
  Vec2 move(NavMesh& mesh, Vec2 to) {
    const Vec3 wanted(to.x, getPos()[1], to.y);
    movePosition(&wanted.x, &mesh.query(), &mesh.filter());
    return {getPos()[0], getPos()[2]};
  }

 private:
  // Most ways lead over a single polygon. What the search for corners finds there depends on the goal alone.
  Vec2 endWithin(NavMesh& mesh) {
    constexpr float there = 0.01f;  // from here on the search finds none
    if (!end_) {
      Vec3 end;
      const dtStatus found = mesh.query().closestPointOnPolyBoundary(getLastPoly(), getTarget(), &end.x);
      end_ = dtStatusSucceed(found) ? fromAbove(end) : goal();
    }
    const float x = end_->x - getPos()[0], z = end_->y - getPos()[2];
    return x * x + z * z > there * there ? *end_ : goal();
  }

  std::optional<Vec2> end_;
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
    const float reach = o.radius * std::max(scale.x, scale.z);
    hurdles.push_back({&o.object(), fromAbove(o.object().toWorld(o.center)), reach, Vec2(0), 0});
  });
  const std::size_t first = hurdles.size();
  agents.walk([](const NavAgent& a) {
    hurdles.push_back({&a.object(), fromAbove(a.object().position()), a.radius, fromAbove(a.velocity), a.priority});
  });
  widest = 0;
  for (const Hurdle& h : hurdles) widest = std::max(widest, h.radius);
  rooms.clear();
  if (hurdles.size() > first)
    for (const PlacedCollider& p : placedColliders())
      if (p.solid.hollow) rooms.push_back(p.solid);
  std::size_t i = first;
  agents.walk([&i](NavAgent& a) {
    a.walk(gameClock().frameTime);
    if (a.stopped && a.hasPath_) a.stepAside(gameClock().frameTime);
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
  isPlaced_ = false;
  onMesh_ = spot.has_value();
  if (!onMesh_) return false;
  if (!corridor_) corridor_ = std::make_unique<Corridor>();
  corridor_->begin(spot->polygon, spot->position);
  if (hasPath_) setDestination(destination_);
  return true;
}

bool NavAgent::setDestination(Vec3 point) {
  if (!isOnMesh()) return false;
  NavMesh& mesh = NavMesh::current();
  hasPath_ = false;
  const std::optional<NavMesh::Spot> spot = mesh.nearest(point, nearDestination);
  if (!spot) return false;
  dtPolyRef path[longestPath];
  int count = 0;
  Vec3 goal = spot->position;
  mesh.query().findPath(corridor_->getFirstPoly(), spot->polygon, corridor_->getPos(), &goal.x, &mesh.filter(), path,
                        &count, longestPath);
  if (count == 0) return false;
  // Cut off from there, it goes as near as it can.
  if (path[count - 1] != spot->polygon)
    mesh.query().closestPointOnPoly(path[count - 1], &spot->position.x, &goal.x, nullptr);
  corridor_->lead(goal, path, count);
  destination_ = point;
  hasPath_ = true;
  return true;
}

bool NavAgent::warp(Vec3 point) {
  if (!activeAndEnabled()) return false;
  NavMesh& mesh = NavMesh::current();
  const std::optional<NavMesh::Spot> spot = mesh.nearest(point, nearDestination);
  if (!spot) return false;
  hasPath_ = false;
  velocity = Vec3(0);
  object().setPosition({spot->position.x, mesh.heightAt(spot->position), spot->position.z});
  return settle();
}

void NavAgent::walk(float seconds) {
  if (!hasPath_ || stopped || seconds <= 0 || !settle()) {
    velocity = Vec3(0);
    return;
  }
  NavMesh& mesh = NavMesh::current();
  const Vec2 here = fromAbove(stands_), goal = corridor_->goal(), corner = corridor_->nextCorner(mesh);
  const Vec2 straight = normalized(corner - here);
  const Walker walker{&object(), here, goal, radius, priority};
  const Hurdles near = hurdlesAround(here, std::min(sight, distance(here, goal)) + 2 * radius + widest);
  const bool isPressed = keepApart(walker, straight, near) != straight;
  squeezes_ = squeezes_ && isPressed;

  bool isStuck = false;
  const auto go = [&](Vec2 way) {
    accelerate(way * speed, seconds);
    Vec2 step = fromAbove(velocity) * seconds;
    if (way == straight && length(step) >= distance(corner, here)) step = corner - here;  // not past the corner
    const Vec2 reached = corridor_->move(mesh, here + step);
    isStuck = distance(reached, here) < length(step) / 2;
    return reached;
  };
  const auto goRound = [&] { return go(keepApart(walker, detour(walker, straight, near, side_), near)); };

  Vec2 reached = squeezes_ ? go(straight) : goRound();
  // Against the edge of the floor: the other way round may lead on, else only the one through the crowd.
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
  if (distance(reached, goal) > 0.01f) return;
  hasPath_ = false;
  velocity = Vec3(0);
}

// Not while somebody else moves it, or holds it above the floor.
void NavAgent::stepAside(float seconds) {
  const bool rests = object().position() == stands_;
  if (!settle() || !rests || seconds <= 0) return;
  const Vec2 here = fromAbove(stands_);
  const Hurdles near = hurdlesAround(here, radius);
  if (near.size() == 1 && near.front()->object == &object()) return;
  const Vec2 facing = normalized(fromAbove(object().forward()));
  const Vec2 way = makeRoom({&object(), here, corridor_->goal(), radius, priority}, facing, near);
  if (way == Vec2(0)) return;
  NavMesh& mesh = NavMesh::current();
  const float step = speed * sidestep * seconds;
  const bool isLifted = !isPlaced_ && stands_.y > mesh.heightAt(stands_) + 0.01f;
  if (isLifted || isWalled(stands_, radius, way, step)) return;
  stand(corridor_->move(mesh, here + way * step));
}

void NavAgent::accelerate(Vec2 wanted, float seconds) {
  const Vec2 now = fromAbove(velocity), change = wanted - now;
  const float most = acceleration * seconds;
  const Vec2 next = length(change) > most ? now + normalized(change) * most : wanted;
  velocity = {next.x, 0, next.y};
}

// On the ground, at a place of the corridor.
void NavAgent::stand(Vec2 place) {
  Vec3 position(place.x, stands_.y, place.y);
  position.y = NavMesh::current().heightAt(position);
  object().setPosition(position);
  stands_ = object().position();
  isPlaced_ = true;
}

void NavAgent::turn(Vec3 direction, float seconds) {
  const Quat now = object().rotation();
  const float angle = angleBetween(now * axis::forward, direction);
  if (angularSpeed <= 0 || angle < 0.1f) return;
  object().setRotation(slerp(now, lookAlong(direction, now), angularSpeed * seconds / angle));
}

}  // namespace engine

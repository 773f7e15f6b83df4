#include "engine/physics/avoidance.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace engine {

namespace {

constexpr float clearance = 0.05f;  // distance kept to an obstacle, so that it no longer counts as in the way
constexpr int mostTurns = 6;
constexpr float leastAhead = -0.1f;  // least cosine between a detour and the direct way, so that it doesn't lead back
// The same for a detour already begun. A higher limit would make agents turn back and forth behind two others that
// stand side by side.
constexpr float leastOnceBegun = -0.3f;
constexpr float elbow = 5;         // steps aside for each step ahead, if two agents stand on the same spot
constexpr float bearable = 0.4f;   // pressure up to which a standing agent doesn't move
constexpr float leanAhead = 0.2f;  // steps ahead for each step aside, so that targets stay within reach

float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
Vec2 leftOf(Vec2 v) { return {-v.y, v.x}; }

// Returns the obstacle that the walker would run into first; nullptr if there is none.
const Obstacle* firstInWay(const Walker& walker, Vec2 direction, Obstacles obstacles) {
  const Obstacle* first = nullptr;
  float nearest = std::min(sight, distance(walker.position, walker.goal));
  for (const Obstacle* const obstacle : obstacles) {
    const Vec2 to = obstacle->center - walker.position;
    const float ahead = dot(to, direction), aside = dot(to, leftOf(direction));
    const float room = walker.radius + obstacle->radius;
    // Without branches: most obstacles are out of the way, but the processor can't predict for which of these reasons.
    if (int(ahead <= 0.01f) | int(ahead - room >= nearest) | int(std::abs(aside) >= room)) continue;
    if (obstacle->object == walker.object || obstacle->priority > walker.priority) continue;
    if (lengthSquared(walker.goal - obstacle->center) < room * room || dot(obstacle->velocity, direction) > 0) continue;
    const float reached = ahead - std::sqrt(room * room - aside * aside);
    if (reached >= nearest) continue;
    nearest = reached;
    first = obstacle;
  }
  return first;
}

// Returns the direction past the obstacle on that side, or at a right angle to it if the walker touches it.
Vec2 tangent(const Walker& walker, const Obstacle& obstacle, float side) {
  const Vec2 to = obstacle.center - walker.position;
  const float away = std::max(length(to), 0.001f);
  const float sine = std::min((walker.radius + obstacle.radius + clearance) / away, 1.f);
  const float cosine = std::sqrt(1 - sine * sine);
  return (to * cosine + leftOf(to) * (side * sine)) / away;
}

// Returns the direction past the first obstacle on that side, and past those next to it; nullopt if that would lead
// back or take too many turns.
std::optional<Vec2> wayRound(const Walker& walker, Vec2 direction, Obstacles obstacles, const Obstacle* obstacle,
                             float side, float least) {
  Vec2 way = direction;
  for (int turns = 0; obstacle; ++turns) {
    way = tangent(walker, *obstacle, side);
    if (turns == mostTurns || dot(way, direction) < least) return {};
    obstacle = firstInWay(walker, way, obstacles);
  }
  return way;
}

// Returns how hard the obstacles that the walker touches press it aside: positive to the left of `direction`, negative
// to the right.
float pressure(const Walker& walker, Vec2 direction, Obstacles obstacles) {
  float aside = 0;
  for (const Obstacle* const obstacle : obstacles) {
    const Vec2 to = obstacle->center - walker.position;
    const float room = walker.radius + obstacle->radius;
    if (lengthSquared(to) >= room * room || obstacle->object == walker.object || obstacle->priority > walker.priority)
      continue;
    if (lengthSquared(walker.goal - obstacle->center) < obstacle->radius * obstacle->radius)
      continue;  // the walker's target
    aside += (dot(to, leftOf(direction)) > 0 ? -elbow : elbow) * (1 - length(to) / room);
  }
  return aside;
}

}  // namespace

Vec2 keepApart(const Walker& walker, Vec2 direction, Obstacles obstacles) {
  const float aside = pressure(walker, direction, obstacles);
  return aside == 0 ? direction : normalized(direction + leftOf(direction) * aside);
}

Vec2 makeRoom(const Walker& walker, Vec2 facing, Obstacles obstacles) {
  const float aside = std::clamp(pressure(walker, facing, obstacles), -1.f, 1.f);
  if (std::abs(aside) < bearable) return Vec2(0);
  return leftOf(facing) * aside + facing * (std::abs(aside) * leanAhead);
}

Vec2 detour(const Walker& walker, Vec2 direction, Obstacles obstacles, float& side) {
  const Obstacle* const first = firstInWay(walker, direction, obstacles);
  if (!first) {
    side = 0;
    return direction;
  }
  const float least = side == 0 ? leastAhead : leastOnceBegun;
  if (side == 0) side = dot(first->center - walker.position, leftOf(direction)) > 0 ? -1.f : 1.f;
  if (const std::optional<Vec2> way = wayRound(walker, direction, obstacles, first, side, least)) return *way;
  if (const std::optional<Vec2> way = wayRound(walker, direction, obstacles, first, -side, leastAhead)) {
    side = -side;
    return *way;
  }
  return direction;  // there is no way round: walks straight on
}

}  // namespace engine

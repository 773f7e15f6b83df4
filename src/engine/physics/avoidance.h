// Obstacle avoidance: finds the direction that leads round agents and obstacles in the way. Only the physics folder
// uses this.
#pragma once

#include <span>

#include "engine/base/math.h"

namespace engine {

class SceneObject;

// Something that agents walk round, seen from above (x and z): another agent, or a NavObstacle.
struct Obstacle {
  const SceneObject* object;
  Vec2 center;
  float radius;
  Vec2 velocity;
  int priority;
};

using Obstacles = std::span<const Obstacle* const>;

struct Walker {
  const SceneObject* object;
  Vec2 position;
  Vec2 goal;  // detour() ignores obstacles that the walker would touch there
  float radius;
  int priority;
};

constexpr float sight = 4;  // how far ahead obstacles count

// Returns `direction`, or one beside it that leads round obstacles; all have unit length. `side` keeps the choice of
// left (1) or right (-1) until the way is free.
Vec2 detour(const Walker& walker, Vec2 direction, Obstacles obstacles, float& side);

// Returns the direction, bent away from the obstacles that the walker touches, so that agents with the same way walk
// side by side.
Vec2 keepApart(const Walker& walker, Vec2 direction, Obstacles obstacles);

// Returns the direction in which a standing agent steps aside for the obstacles that it touches. Its length is the
// share of a full step; zero if the agent has enough space.
Vec2 makeRoom(const Walker& walker, Vec2 facing, Obstacles obstacles);

}  // namespace engine

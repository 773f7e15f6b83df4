// Finds the direction that leads round whatever stands in the way. Only the physics folder uses this.
#pragma once

#include <span>

#include "engine/base/math.h"

namespace engine {

class SceneObject;

// Seen from above: x and z.
struct Hurdle {
  const SceneObject* object;
  Vec2 center;
  float radius;
  Vec2 velocity;
  int priority;
};

using Hurdles = std::span<const Hurdle* const>;

struct Walker {
  const SceneObject* object;
  Vec2 position;
  Vec2 goal;  // what stands over it can't be walked round
  float radius;
  int priority;
};

constexpr float sight = 4;  // how far ahead hurdles count

// Either `direction` or one beside it, all of unit length. `side` keeps the choice of left (1) or right (-1) until the
// way is free.
Vec2 detour(const Walker& walker, Vec2 direction, Hurdles hurdles, float& side);

// The direction, bent away from those whom the walker touches: who go the same way go side by side.
Vec2 keepApart(const Walker& walker, Vec2 direction, Hurdles hurdles);

// For one who stands: the way aside from those whom it touches, as a share of its pace. Zero when it has room.
Vec2 makeRoom(const Walker& walker, Vec2 facing, Hurdles hurdles);

}  // namespace engine

#include "engine/base/random.h"

#include <glm/gtc/quaternion.hpp>

#include <random>

namespace engine {

namespace {

// For the same numbers on every machine, the functions below don't use the standard distributions, whose results depend
// on the library. They draw each number in a declaration, because the order in which arguments are evaluated isn't
// specified.
std::mt19937_64& source() {
  static std::mt19937_64 engine{std::random_device{}()};
  return engine;
}

}  // namespace

void seedRandom(std::uint64_t seed) { source().seed(seed); }

int randomInt(int least, int end) {
  if (end <= least) return least;
  const std::uint64_t count = std::uint64_t(std::int64_t(end) - least);
  return int(least + std::int64_t((source()() >> 32) * count >> 32));
}

float randomFloat(float least, float most) {
  constexpr float steps = (1 << 24) - 1;  // a float's precision
  return least + (most - least) * (float(source()() >> 40) / steps);
}

Vec3 randomInSphere() {
  for (;;) {
    const float x = randomFloat(-1, 1), y = randomFloat(-1, 1), z = randomFloat(-1, 1);
    if (const Vec3 point(x, y, z); lengthSquared(point) <= 1) return point;
  }
}

Quat randomRotation() {
  for (;;) {
    const float w = randomFloat(-1, 1), x = randomFloat(-1, 1), y = randomFloat(-1, 1), z = randomFloat(-1, 1);
    const Quat q(w, x, y, z);
    if (const float size = glm::dot(q, q); size > 0.01f && size <= 1) return glm::normalize(q);
  }
}

}  // namespace engine

// The engine's random numbers: different in every run, unless seeded. In a battle they are used for visual effects and
// for decisions that are sent in a command; everything else that a replay must repeat uses core/base/mathfx.h. Main
// thread only.
#pragma once

#include <cstdint>
#include <utility>

#include "engine/base/math.h"

namespace engine {

// After the same seed, the numbers are the same on every machine.
void seedRandom(std::uint64_t seed);

// Returns a number from `least` to `end - 1`; `least` if the range is empty.
int randomInt(int least, int end);
// Returns a number from `least` to `most`, both included.
float randomFloat(float least = 0, float most = 1);
Vec3 randomInSphere();  // a point in the sphere of radius 1
Quat randomRotation();

template <class List>
void shuffle(List& list) {
  for (int i = int(std::size(list)) - 1; i > 0; --i)
    std::swap(list[std::size_t(i)], list[std::size_t(randomInt(0, i + 1))]);
}

}  // namespace engine

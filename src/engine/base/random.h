// The engine's random numbers: different in every run, unless seeded. In a battle they serve what is only seen, and
// decisions that travel in a command; the rest of a replay's dice are those of core/base/mathfx.h. Main thread only.
#pragma once

#include <cstdint>
#include <utility>

#include "engine/base/math.h"

namespace engine {

// The same numbers follow the same seed, on every machine.
void seedRandom(std::uint64_t seed);

// From `least` up to but without `end`; `least` when nothing lies between.
int randomInt(int least, int end);
// Both ends included.
float randomFloat(float least = 0, float most = 1);
Vec3 randomInSphere();  // of radius 1
Quat randomRotation();

template <class List>
void shuffle(List& list) {
  for (int i = int(std::size(list)) - 1; i > 0; --i)
    std::swap(list[std::size_t(i)], list[std::size_t(randomInt(0, i + 1))]);
}

}  // namespace engine

// What the league's screens, its battles and its server agree on.
#pragma once

#include <cstddef>

namespace league {

constexpr std::size_t topLength = 5, listLength = 100;  // of its tables; places that nobody holds have rank 0
constexpr int mostBoxes = 99;
constexpr float arenaHalfX = 12, arenaHalfZ = 14.4f;

}  // namespace league

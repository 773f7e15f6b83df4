// What the league's screens, its battles and its server agree on.
#pragma once

#include <cstddef>

namespace league {

constexpr std::size_t topLength = 5, listLength = 100;  // of its tables; places that nobody holds have rank 0
constexpr int mostBoxes = 99;
constexpr int analysisPrice = 1000;  // gold, for a look at all that an opponent's heroes carry

// Points: of a victory, the more the stronger the opponent is, and lost by a defeat.
constexpr int leastPoints = 5, mostPoints = 20, pointsOfADefeat = 4;
// A week pays so much gold for each point, and as many super balls as the grade has steps. Then one of so many points
// fades.
constexpr int goldOfAPoint = 100, fadingShare = 5;

// Who rest in a week: Folio's sentence about them, tutorial_desc_97, names each. Whoever fights all the same does so
// with this percentage of the hit points.
constexpr std::size_t restingHeroes = 2;
constexpr int restingHp = 50;

constexpr float arenaHalfX = 12, arenaHalfZ = 14.4f;

}  // namespace league

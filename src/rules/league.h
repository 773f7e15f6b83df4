// What the league's screens, its battles and its server agree on.
#pragma once

#include <cstddef>

namespace league {

constexpr std::size_t topLength = 5, listLength = 100;  // of its tables; places that nobody holds have rank 0
constexpr int mostBoxes = 99;

// Points: of a victory, the more the stronger the opponent is, and lost by a defeat.
constexpr int leastPoints = 5, mostPoints = 20, pointsOfADefeat = 4;
// A week pays so much gold for each point, and as many super balls as the grade has steps. Then some points fade: one
// of so many, for which LEAGUE_RULES_REWARD has the word.
constexpr int goldOfAPoint = 100, fadingShare = 5;

constexpr float arenaHalfX = 12, arenaHalfZ = 14.4f;

}  // namespace league

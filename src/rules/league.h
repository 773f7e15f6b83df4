// Numbers of the league that client and server share.
#pragma once

#include <cstddef>

namespace league {

constexpr std::size_t topLength = 5, listLength = 100;  // rows in the league's tables; empty places have rank 0
constexpr int mostBoxes = 99;
constexpr int analysisPrice = 1000;  // gold, for showing everything that an opponent's heroes carry

// Points: won by a victory, more against a stronger opponent, and lost by a defeat.
constexpr int leastPoints = 5, mostPoints = 20, pointsOfADefeat = 4;
// The reward of a week: this much gold for each point, and one super ball for each grade above E. Then one point in
// every `weeklyLossDivisor` is removed.
constexpr int goldOfAPoint = 100, weeklyLossDivisor = 5;

// Heroes who rest in a week; the text tutorial_desc_97 names each. If they fight anyway, they have only this percentage
// of their hit points.
constexpr std::size_t restingHeroes = 2;
constexpr int restingHp = 50;

constexpr float arenaHalfX = 12, arenaHalfZ = 14.4f;

}  // namespace league

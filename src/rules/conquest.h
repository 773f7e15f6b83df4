// Conditions and numbers of the conquest. Its grades are counted from 0, and written as in grades.h.
#pragma once

#include <algorithm>
#include <array>

#include "rules/grades.h"
#include "rules/raid_bosses.h"

namespace conquest {

// ---- Party

inline constexpr int mostMembers = 5;
inline constexpr int timeToGetReady = 120;  // seconds; then a member who isn't ready leaves
inline constexpr int countdownFrom = 5;     // before the game begins; each number lasts a second, also the 0

inline constexpr std::array priceByGrade{2000, 4000, 6000, 8000, 10000, 15000};  // gold
inline constexpr std::array levelByGrade{10, 20, 30, 40, 50, 70};                // rank and tech that every hero needs
constexpr bool isGrade(int grade) { return grade >= 0 && grade < int(conquestGrades.size()); }
constexpr bool isStrongEnough(int rank, int tech, int grade) {
  return std::min(rank, tech) >= levelByGrade.at(std::size_t(grade));
}

// Duration of the game in seconds. Battles that have begun by then can still be finished.
inline constexpr int gameTime = 1200;

// Action points of each member. A battle costs one.
inline constexpr int mostActionPoints = 5, firstActionPoints = 3;
inline constexpr int actionPointTime = 120;                                                // seconds until one returns
inline constexpr std::array actionPointPrice{10000, 20000, 40000, 60000, 100000, 150000};  // gold for each, by grade

inline constexpr int reach = 4;                 // stages that are open at first, and that a conquered one opens
inline constexpr int throne = 17;               // number of the last stage; winning it wins the conquest
inline constexpr int king = raidBoss::overdue;  // the last stage's boss

// Factors on the damage of enemies, to balance the difficulty: heroes and their equipment gain more per grade than
// enemies do, and conquered stages make a party stronger. With these factors, at each grade's level, the difficulty
// rises evenly, and the king is beaten in about half of the conquests, by one player as well as by three. Measured by
// bench/conquest.cpp.
inline constexpr std::array battleDamageFactors{0.68f, 1.02f, 1.34f, 1.6f, 2.7f, 2.75f};  // by grade
inline constexpr std::array raidDamageFactors{0.53f, 0.56f, 0.53f, 0.56f, 0.92f, 0.92f};
inline constexpr std::array kingDamageFactors{2.6f, 3.45f, 2.95f, 3.45f, 4.9f, 4.9f};
inline constexpr std::array<float, throne - 1> stageDamageFactors{
    0.8f, 0.82f, 0.57f, 0.86f, 0.88f, 1.04f, 0.92f, 0.94f, 0.94f, 0.98f, 1.f, 0.95f, 1.18f, 0.96f, 1.08f, 1.1f};
constexpr float enemyDamageFactor(int grade, int stage, bool isRaid) {
  const auto rank = std::size_t(grade);
  if (stage >= throne) return kingDamageFactors.at(rank);
  return (isRaid ? raidDamageFactors : battleDamageFactors).at(rank) *
         stageDamageFactors.at(std::size_t(std::max(stage, 1) - 1));
}

// Goals of three extra tasks: to win within this many seconds, or with this many skills.
inline constexpr int quickVictory = 40, swiftVictory = 60, manySkills = 10;

// Battles for a stronghold have this many of the defence's rounds, without the first ones (`skippedRounds`).
inline constexpr int strongholdRounds = 5, skippedRounds = 5;

// Fury of the king on the last stage: the percentage by which his damage is raised.
inline constexpr int firstFury = 20, mostFury = 100;
// Per minute, by the number of human players. From three on, no rivals join by themselves to help against the king.
inline constexpr std::array furyOfAMinute{1.f, 4.f, 3.f, 3.f, 3.f};
inline constexpr int furyOfADefeat = 1, furyOfAConquest = -1;

// Ids in the table "buff", for players who fight together with members of their clan: for three, four and five of them,
// including the player. Each buff is added to the previous ones.
inline constexpr int leastClanMembers = 3;
inline constexpr std::array clanPartyBuffs{7118, 7119, 7117};

}  // namespace conquest

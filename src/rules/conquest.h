// The conquest: who may set out, and by what numbers its game goes. Its grades are numbered from 0, and written as in
// grades.h.
#pragma once

#include <algorithm>
#include <array>

#include "rules/grades.h"

namespace conquest {

// The party.

inline constexpr int mostMembers = 5;
inline constexpr int timeToGetReady = 120;  // seconds; then a member who isn't ready leaves
inline constexpr int countdownFrom = 5;     // until the game begins; each number stands for a second, also the 0

inline constexpr std::array priceByGrade{2000, 4000, 6000, 8000, 10000, 15000};  // gold
inline constexpr std::array levelByGrade{10, 20, 30, 40, 50, 70};                // rank and tech that every hero needs
constexpr bool isGrade(int grade) { return grade >= 0 && grade < int(conquestGrades.size()); }

// The game. Its time is over after these seconds, but battles that have begun are fought out.

inline constexpr int gameTime = 1200;

// Each member's own. A battle takes one.
inline constexpr int mostActionPoints = 5, firstActionPoints = 3;
inline constexpr int actionPointTime = 120;                                                // until one returns
inline constexpr std::array actionPointPrice{10000, 20000, 40000, 60000, 100000, 150000};  // gold, by grade

inline constexpr int throne = 17;  // the last stage: the conquest is won with it
inline constexpr int king = 9400;  // the unit that sits there

// Heroes and what they wear gain more by a grade than their enemies do, and conquered stages make a party stronger.
// These factors on the enemies' blows see to it that at each grade's level the way is smooth, and that the king is
// beaten in about half of the conquests, whether by one player or by three; bench/conquest.cpp tells.
inline constexpr std::array fieldsBlows{0.68f, 1.02f, 1.34f, 1.6f, 2.7f, 2.75f};  // by grade
inline constexpr std::array raidsBlows{0.53f, 0.56f, 0.53f, 0.56f, 0.92f, 0.92f};
inline constexpr std::array kingsBlows{2.6f, 3.45f, 2.95f, 3.45f, 4.9f, 4.9f};
inline constexpr std::array<float, throne - 1> blowsOnTheWay{0.8f,  0.82f, 0.57f, 0.86f, 0.88f, 1.1f,  0.92f, 0.94f,
                                                             0.94f, 0.98f, 1.f,   0.95f, 1.28f, 0.96f, 1.08f, 1.1f};
constexpr float foesBlows(int grade, int stage, bool isRaid) {
  const auto rank = std::size_t(grade);
  if (stage >= throne) return kingsBlows.at(rank);
  return (isRaid ? raidsBlows : fieldsBlows).at(rank) * blowsOnTheWay.at(std::size_t(std::max(stage, 1) - 1));
}

// Three of the extra tasks: to win within so many seconds, or with so many skills.
inline constexpr int quickVictory = 40, swiftVictory = 60, manySkills = 10;

// A stronghold is held for rounds as the defence has them, these first ones left out.
inline constexpr int strongholdRounds = 5, skippedRounds = 5;

// The fury of the king on the last stage, in percent: by so much his blows are stronger.
inline constexpr int firstFury = 20, mostFury = 100;
inline constexpr std::array furyOfAMinute{1.f, 6.f, 7.5f, 7.5f, 7.5f};  // by the number of players, rivals left out
inline constexpr int furyOfADefeat = 1, furyOfAConquest = -1;

// Rows of "buff", for those who fight beside three, four and five of their clan, themselves included; each adds to the
// one before.
inline constexpr int leastBond = 3;
inline constexpr std::array bondBuffs{7118, 7119, 7117};

}  // namespace conquest

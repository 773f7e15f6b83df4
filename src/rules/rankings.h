// The weekly and monthly rankings, and their prizes.
#pragma once

#include "rules/lineups.h"

namespace ranking {

enum Kind : int { Normal = 1, WORLD = 2, LEAGUE = 3, DEFENCE = 4, SUMMON = 5 };

// The line-up that is shown for players in this ranking.
constexpr lineup::Kind lineupOf(Kind kind) {
  switch (kind) {
    case LEAGUE: return lineup::LEAGUE;
    case DEFENCE: return lineup::DEFENCE;
    case SUMMON: return lineup::SUMMON;
    default: return lineup::WORLD;
  }
}

// The prize for a place in one ranking. The help displays these amounts, and the server pays them.
struct Prize {
  int firstPlace, lastPlace;
  int gold, chip;
};
inline constexpr Prize prizes[] = {
    {1, 1, 500'000, 5000}, {2, 2, 400'000, 4000}, {3, 3, 300'000, 3000},  {4, 4, 200'000, 2000},
    {5, 5, 100'000, 1000}, {6, 10, 80'000, 800},  {11, 100, 50'000, 500},
};
inline constexpr int lastPaidPlace = 100;
inline constexpr int listedPlaces = 50;  // rows of a ranking's list

}  // namespace ranking

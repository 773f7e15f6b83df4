// What client and server agree on about the rankings of the week and the month.
#pragma once

#include "data/player/lineup_manager.h"
#include "rewards/weekly/weekly_reward_script.h"

// For a place in one ranking: the help names these amounts, and the server pays them.
struct RankingPrize {
  int firstPlace, lastPlace;
  int gold, chip;
};

inline constexpr RankingPrize rankingPrizes[] = {
    {1, 1, 500'000, 5000}, {2, 2, 400'000, 4000}, {3, 3, 300'000, 3000},  {4, 4, 200'000, 2000},
    {5, 5, 100'000, 1000}, {6, 10, 80'000, 800},  {11, 100, 50'000, 500},
};
inline constexpr int lastPaidPlace = 100;
inline constexpr int listedPlaces = 50;  // rows of a ranking's list

// The line-up in which a player of such a ranking is shown.
inline LineupManager::KIND lineupOfRanking(WeeklyRewardScript::CONTENT_KIND kind) {
  switch (kind) {
    case WeeklyRewardScript::LEAGUE: return LineupManager::LEAGUE;
    case WeeklyRewardScript::DEFENCE: return LineupManager::DEFENCE;
    case WeeklyRewardScript::SUMMON: return LineupManager::SUMMON;
    default: return LineupManager::WORLD;
  }
}

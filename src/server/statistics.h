// How heroes and line-ups fare. The battles of accounts are counted by their kind alone. Rivals fight none: theirs
// follow from how strong they are for the chosen stage, grade, rounds or boss. Nobody reports damage, so it is reckoned
// from the heroes' numbers.
#pragma once

#include <vector>

#include "community/book/book_records.h"
#include "data/player/lineup_manager.h"

class GameServer;
class Reviews;

struct StatisticsQuery {
  LineupManager::KIND kind;
  int v1, v2;
  BookStatistics::SortKind sort;
};

// Of those that have fought there, the best first.
std::vector<BookStatistics::AnalyticsHeroData> rankHeroes(const GameServer& game, const Reviews& reviews,
                                                          const StatisticsQuery& query);
std::vector<BookStatistics::AnalyticsLineupData> rankLineups(const GameServer& game, const Reviews& reviews,
                                                             const StatisticsQuery& query);

// Statistics of heroes and line-ups. The battles of players are counted by stage, grade, rounds or boss; those of
// rivals are made up from their strength. Damage isn't reported, so it is estimated from the heroes' attack and hit
// points.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "community/book/book_records.h"
#include "rules/lineups.h"

class GameServer;
class Reviews;

struct StatisticsQuery {
  lineup::Kind kind;
  int v1 = 0, v2 = 0;
  BookStatistics::SortKind sort = BookStatistics::SortKind::Vote;
};

struct Battles {
  std::int64_t plays = 0, wins = 0;
  std::int64_t levels = 0;  // the hero's current rank, summed over all battles

  void operator+=(const Battles& more) { plays += more.plays, wins += more.wins, levels += more.levels; }
};

// All players' battles, by kind and by the hero's id.
using BattlesByHero = std::array<std::vector<Battles>, lineup::MAX>;
std::shared_ptr<const BattlesByHero> battlesByHero(const GameServer& game);

// These rank the heroes, or the line-ups, that have fought the battles of the query, the best first.
std::vector<BookStatistics::AnalyticsHeroData> rankHeroes(const GameServer& game, const Reviews& reviews,
                                                          const StatisticsQuery& query);
std::vector<BookStatistics::AnalyticsLineupData> rankLineups(const GameServer& game, const Reviews& reviews,
                                                             const StatisticsQuery& query);

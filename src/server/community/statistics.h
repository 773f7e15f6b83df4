// How heroes and line-ups fare. The battles of accounts are counted by stage, grade, rounds or boss. Rivals fight none:
// theirs follow from how strong they are for it. Nobody reports damage, so it is reckoned from the heroes' numbers.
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
  std::int64_t levels = 0;  // the hero's rank, once for each battle

  void operator+=(const Battles& more) { plays += more.plays, wins += more.wins, levels += more.levels; }
};

// Everybody's plays and wins in each kind of battle, wherever they were fought, by the hero's id.
using BattlesByHero = std::array<std::vector<Battles>, lineup::MAX>;
std::shared_ptr<const BattlesByHero> battlesByHero(const GameServer& game);

// Of those that have fought there, the best first.
std::vector<BookStatistics::AnalyticsHeroData> rankHeroes(const GameServer& game, const Reviews& reviews,
                                                          const StatisticsQuery& query);
std::vector<BookStatistics::AnalyticsLineupData> rankLineups(const GameServer& game, const Reviews& reviews,
                                                             const StatisticsQuery& query);

#include "server/community/statistics.h"

#include <algorithm>
#include <map>

#include "core/base/id_list.h"
#include "server/community/rival_reviews.h"
#include "server/game_server.h"

using Ids = std::vector<int>;
using HeroRow = BookStatistics::AnalyticsHeroData;
using LineupRow = BookStatistics::AnalyticsLineupData;

namespace {

constexpr int outgrown = 30;    // levels above what a battle asks for, at which a rival has moved on
constexpr int usualBlows = 40;  // that a hero deals in a battle

// What one player has fought.
struct Record {
  std::map<int, Battles> byHero;
  Ids lineup;
  std::string chain;
};

int percent(std::int64_t part, std::int64_t whole) { return whole > 0 ? int(std::min(whole, part) * 100 / whole) : 0; }

std::int64_t levelAskedFor(const StatisticsQuery& query) {
  const std::int64_t v1 = query.v1, v2 = query.v2;
  switch (query.kind) {
    case lineup::WORLD: return 2 * v1 + 4 * v2;
    case lineup::DEFENCE: return 2 * v1;
    case lineup::SUMMON: return 12 * (v2 - 1);
    default: return 12 * v1;
  }
}

// An account whose file was damaged or written by hand may lack it.
std::string chainAttackOf(const Account& account, lineup::Kind kind) {
  const std::vector<std::string>& all = account.l_chain_attack;
  return std::size_t(kind) < all.size() ? all[std::size_t(kind)] : lineup::noChainAttack;
}

Record recordOfAccount(const Account& account, const StatisticsQuery& query) {
  Record record{{}, account.lineup(query.kind), chainAttackOf(account, query.kind)};
  for (const Account::Tally& tally : account.tallies) {
    if (tally.kind != query.kind || tally.v1 != query.v1 || tally.v2 != query.v2) continue;
    const auto hero = std::ranges::find(account.hero_info, tally.hero, &HeroInfo::id);
    const std::int64_t rank = hero == account.hero_info.end() ? 0 : hero->r;
    record.byHero[tally.hero] = {tally.plays, tally.wins, tally.plays * rank};
  }
  return record;
}

// The further a rival is ahead of what a battle asks for, the more it wins.
Battles battlesOfRival(const Account& rival, const StatisticsQuery& query, std::int64_t lead) {
  if (query.kind == lineup::COMPETITION) return {};  // isn't open yet
  Dice dice(std::hash<std::string>()(joinIds(rival.lineup(query.kind)) + joinIds({query.kind, query.v1, query.v2})));
  const std::int64_t plays = dice.between(10, 90);
  return {plays, plays * (dice.between(30, 65) + lead) / 100, plays * rival.hero_info.front().r};
}

Record recordOfRival(const Account& rival, const StatisticsQuery& query, const GameTables& tables) {
  const Ids& lineup = rival.lineup(query.kind);
  Record record{{}, lineup, usualChain(lineup, tables)};
  const std::int64_t lead = rival.hero_info.front().r - levelAskedFor(query);
  if (lead < 0 || lead > outgrown) return record;
  const Battles battles = battlesOfRival(rival, query, lead);
  for (const int hero : lineup) record.byHero[hero] = battles;
  return record;
}

std::vector<Record> recordsFor(const GameServer& game, const StatisticsQuery& query) {
  std::vector<Record> records;
  for (const auto& [nickname, account] : game.accounts.all()) records.push_back(recordOfAccount(account, query));
  for (const Account& rival : game.rivals) records.push_back(recordOfRival(rival, query, game.tables));
  return records;
}

template <class Ranked>
std::vector<Ranked> ranked(std::vector<Ranked> rows, std::vector<int Ranked::*> bySort, BookStatistics::SortKind sort) {
  std::ranges::stable_sort(rows, std::greater(), bySort[std::size_t(sort) < bySort.size() ? std::size_t(sort) : 0]);
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i].seq = rows[i].rank = int(i) + 1;
  return rows;
}

}  // namespace

std::map<int, Battles> battlesByHero(const GameServer& game, lineup::Kind kind) {
  std::map<int, Battles> byHero;
  for (const auto& [nickname, account] : game.accounts.all())
    for (const Account::Tally& tally : account.tallies)
      if (tally.kind == kind) byHero[tally.hero] += {tally.plays, tally.wins};
  for (const Account& rival : game.rivals) {
    const Battles battles = battlesOfRival(rival, {.kind = kind}, outgrown / 2);
    for (const int hero : rival.lineup(kind)) byHero[hero] += battles;
  }
  return byHero;
}

std::vector<HeroRow> rankHeroes(const GameServer& game, const Reviews& reviews, const StatisticsQuery& query) {
  std::map<int, Battles> byHero;
  Battles all;
  for (const Record& record : recordsFor(game, query))
    for (const auto& [hero, battles] : record.byHero) byHero[hero] += battles, all += battles;

  std::map<Ids, int> votes = reviews.votesBySubject();
  std::vector<HeroRow> rows;
  for (const auto& [hero, battles] : byHero) {
    const StageUnitScript* const unit = game.tables.units.find(hero);
    if (!unit || battles.plays == 0) continue;
    const float rank = float(battles.levels) / float(battles.plays);
    const int winRate = percent(battles.wins, battles.plays);
    // A lost battle takes all its hit points, a won one half.
    const float taken = (unit->hero_hp + rank * unit->hero_hp_value) * (1 - float(winRate) / 200);
    rows.push_back({.hero_id = hero,
                    .vote = votes[{hero}],
                    .use_rate = percent(battles.plays * lineup::members, all.plays),
                    .win_rate = winRate,
                    .give_damage = int((unit->hero_atk + rank * unit->hero_atk_value) * usualBlows),
                    .get_damage = int(taken)});
  }
  return ranked(rows,
                {&HeroRow::vote, &HeroRow::use_rate, &HeroRow::win_rate, &HeroRow::give_damage, &HeroRow::get_damage},
                query.sort);
}

// Those that players have now; a line-up wins as often as its heroes do.
std::vector<LineupRow> rankLineups(const GameServer& game, const Reviews& reviews, const StatisticsQuery& query) {
  std::map<Ids, Battles> byLineup;
  std::map<Ids, std::string> chains;
  Battles all;
  for (Record& record : recordsFor(game, query)) {
    if (holds(record.lineup, 0)) continue;
    std::ranges::sort(record.lineup);
    chains.emplace(record.lineup, record.chain);
    for (const int hero : record.lineup) byLineup[record.lineup] += record.byHero[hero], all += record.byHero[hero];
  }
  std::map<Ids, int> votes = reviews.votesBySubject();
  std::vector<LineupRow> rows;
  for (const auto& [heroes, battles] : byLineup)
    if (battles.plays > 0)
      rows.push_back({.line_up = joinIds(heroes),
                      .vote = votes[heroes],
                      .use_rate = percent(battles.plays, all.plays),
                      .win_rate = percent(battles.wins, battles.plays),
                      .chain_attack = chains[heroes]});
  return ranked(rows, {&LineupRow::vote, &LineupRow::use_rate, &LineupRow::win_rate}, query.sort);
}

#include "server/community/statistics.h"

#include <algorithm>
#include <map>

#include "core/base/id_list.h"
#include "data/tables/stage_unit_script.h"
#include "server/account.h"
#include "server/community/rival_reviews.h"
#include "server/contains.h"
#include "server/game_server.h"

using Ids = std::vector<int>;
using HeroRow = BookStatistics::AnalyticsHeroData;
using LineupRow = BookStatistics::AnalyticsLineupData;

namespace {

constexpr int outgrown = 30;    // a rival more than this many levels above a battle's demands doesn't fight it
constexpr int usualBlows = 40;  // hits that a hero lands in a battle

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

// Calls `take` for each hero of the account that has fought the battles of the query. This is slow for all accounts
// together, so the sums are cached.
template <class Take>
void eachHero(const Account& account, const StatisticsQuery& query, const Take& take) {
  for (const Account::Tally& tally : account.tallies) {
    if (tally.kind != query.kind || tally.v1 != query.v1 || tally.v2 != query.v2) continue;
    const HeroInfo* const hero = account.findHero(tally.hero);
    take(tally.hero, Battles{tally.plays, tally.wins, std::int64_t(tally.plays) * (hero ? hero->r : 0)});
  }
}

// Makes up a rival's battles. The higher its levels are above the battle's demands (`lead`), the more it wins.
Battles battlesOfRival(const Account& rival, const StatisticsQuery& query, std::int64_t lead) {
  if (query.kind == lineup::COMPETITION) return {};  // the competition isn't open yet
  Dice dice(std::hash<std::string>()(joinIds(rival.lineup(query.kind)) + joinIds({query.kind, query.v1, query.v2})));
  const std::int64_t plays = dice.between(10, 90);
  return {plays, plays * (dice.between(30, 65) + lead) / 100, plays * rival.hero_info.front().r};
}

// Returns the battles of the query that a rival has fought. They are the same for each hero of its line-up.
Battles battlesThere(const Account& rival, const StatisticsQuery& query) {
  const std::int64_t lead = rival.hero_info.front().r - levelAskedFor(query);
  return lead < 0 || lead > outgrown ? Battles() : battlesOfRival(rival, query, lead);
}

// The sums from which the heroes' statistics are computed, together with the votes.
struct HeroSums {
  std::map<int, Battles> byHero;
  Battles all;
};
HeroSums sumHeroes(const GameServer& game, const StatisticsQuery& query) {
  HeroSums sums;
  const auto add = [&](int hero, const Battles& battles) { sums.byHero[hero] += battles, sums.all += battles; };
  for (const auto& [nickname, account] : game.accounts.all()) eachHero(account, query, add);
  for (const Account& rival : game.rivals)
    for (const int hero : rival.lineup(query.kind)) add(hero, battlesThere(rival, query));
  return sums;
}

// The sums for the current line-ups of all players. A line-up's battles are those of its heroes.
struct LineupSums {
  struct Lineup {
    std::string chain;
    Battles battles = {};
  };
  std::map<Ids, Lineup> byLineup;
  Battles all;
};
LineupSums sumLineups(const GameServer& game, const StatisticsQuery& query) {
  LineupSums sums;
  const auto enter = [&](Ids heroes, const std::string& chain, const Battles& battles) {
    if (contains(heroes, 0)) return;
    std::ranges::sort(heroes);
    sums.byLineup.try_emplace(heroes, chain).first->second.battles += battles;
    sums.all += battles;
  };
  for (const auto& [nickname, account] : game.accounts.all()) {
    const Ids& heroes = account.lineup(query.kind);
    Battles battles;
    eachHero(account, query, [&](int hero, const Battles& its) {
      if (contains(heroes, hero)) battles += its;
    });
    enter(heroes, account.l_chain_attack.at(query.kind), battles);
  }
  for (const Account& rival : game.rivals) {
    const Ids& heroes = rival.lineup(query.kind);
    const Battles ofEach = battlesThere(rival, query);  // the same for each of its heroes
    Battles battles;
    for (std::size_t i = 0; i < heroes.size(); ++i) battles += ofEach;
    enter(heroes, usualChain(heroes, game.tables), battles);
  }
  return sums;
}

// How long the sums are cached, as they change little within minutes.
constexpr std::chrono::minutes lasting(5);

template <class Sums>
std::shared_ptr<const Sums> cachedSums(const GameServer& game, const char* name, const StatisticsQuery& query,
                                       Sums (*sum)(const GameServer&, const StatisticsQuery&)) {
  return game.resultCache.get<Sums>(game, name + joinIds({query.kind, query.v1, query.v2}), lasting,
                                    [&] { return sum(game, query); });
}

template <class Ranked>
std::vector<Ranked> ranked(std::vector<Ranked> rows, std::vector<int Ranked::*> bySort, BookStatistics::SortKind sort) {
  std::ranges::stable_sort(rows, std::greater(), bySort[std::size_t(sort) < bySort.size() ? std::size_t(sort) : 0]);
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i].seq = rows[i].rank = int(i) + 1;
  return rows;
}

}  // namespace

std::shared_ptr<const BattlesByHero> battlesByHero(const GameServer& game) {
  return game.resultCache.get<BattlesByHero>(game, "all battles", lasting, [&] {
    BattlesByHero sums;
    for (std::vector<Battles>& ofKind : sums) ofKind.resize(std::size_t(std::ranges::max(game.tables.heroes)) + 1);
    const auto add = [&](int hero, int kind, const Battles& battles) {
      if (std::size_t(kind) < sums.size() && std::size_t(hero) < sums[0].size())
        sums[std::size_t(kind)][std::size_t(hero)] += battles;
    };
    for (const auto& [nickname, account] : game.accounts.all())
      for (const Account::Tally& tally : account.tallies) add(tally.hero, tally.kind, {tally.plays, tally.wins});
    for (const Account& rival : game.rivals)
      for (int kind = 0; kind < lineup::MAX; ++kind) {
        const Battles battles = battlesOfRival(rival, {.kind = lineup::Kind(kind)}, outgrown / 2);
        for (const int hero : rival.lineup(lineup::Kind(kind))) add(hero, kind, battles);
      }
    return sums;
  });
}

std::vector<HeroRow> rankHeroes(const GameServer& game, const Reviews& reviews, const StatisticsQuery& query) {
  const std::shared_ptr<const HeroSums> sums = cachedSums(game, "heroes ", query, sumHeroes);
  std::map<Ids, int> votes = reviews.votesBySubject();
  std::vector<HeroRow> rows;
  for (const auto& [hero, battles] : sums->byHero) {
    const StageUnitScript* const unit = game.tables.units.find(hero);
    if (!unit || battles.plays == 0) continue;
    const float rank = float(battles.levels) / float(battles.plays);
    const int winRate = percent(battles.wins, battles.plays);
    // The estimate is that a lost battle costs all hit points, and a won one half of them.
    const float taken = (unit->hero_hp + rank * unit->hero_hp_value) * (1 - float(winRate) / 200);
    rows.push_back({.hero_id = hero,
                    .vote = votes[{hero}],
                    .use_rate = percent(battles.plays * lineup::members, sums->all.plays),
                    .win_rate = winRate,
                    .give_damage = int((unit->hero_atk + rank * unit->hero_atk_value) * usualBlows),
                    .get_damage = int(taken)});
  }
  return ranked(rows,
                {&HeroRow::vote, &HeroRow::use_rate, &HeroRow::win_rate, &HeroRow::give_damage, &HeroRow::get_damage},
                query.sort);
}

std::vector<LineupRow> rankLineups(const GameServer& game, const Reviews& reviews, const StatisticsQuery& query) {
  const std::shared_ptr<const LineupSums> sums = cachedSums(game, "line-ups ", query, sumLineups);
  std::map<Ids, int> votes = reviews.votesBySubject();
  std::vector<LineupRow> rows;
  for (const auto& [heroes, lineup] : sums->byLineup)
    if (lineup.battles.plays > 0)
      rows.push_back({.line_up = joinIds(heroes),
                      .vote = votes[heroes],
                      .use_rate = percent(lineup.battles.plays, sums->all.plays),
                      .win_rate = percent(lineup.battles.wins, lineup.battles.plays),
                      .chain_attack = lineup.chain});
  return ranked(rows, {&LineupRow::vote, &LineupRow::use_rate, &LineupRow::win_rate}, query.sort);
}

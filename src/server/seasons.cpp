#include "server/seasons.h"

#include <climits>

#include "core/base/id_list.h"
#include "engine/base/bytes.h"
#include "rules/rankings.h"
#include "server/calendar.h"
#include "server/game_server.h"

namespace {

using Count = std::int64_t;

constexpr int daysOfAWeek = 7, daysOfAMonth = 30;

struct Contest {
  int id;
  Count (*counter)(const Account& player);
  int bestWeek;  // about what the keenest rival scores
};
constexpr Contest contests[] = {
    {101, [](const Account& p) -> Count { return p.exp; }, 1100},
    {102, [](const Account& p) -> Count { return p.school_record_info.BallOpen + p.school_record_info.BallSuperOpen; },
     3000},
    {201, [](const Account& p) -> Count { return p.record_info.TotalWorldWin + p.record_info.TotalWorldChallengeWin; },
     600},
    {301, [](const Account& p) -> Count { return p.record_info.TotalLeagueWin; }, 90},
    {302, [](const Account& p) -> Count { return p.record_info.TotalLeagueKill; }, 520},
    {401, [](const Account& p) { return p.roundsHeld; }, 150},  // five runs a day of five rounds make 175
    {501, [](const Account& p) { return p.summonDamage; }, 12'000'000},
};

const Account::Season& seasonOf(const Account& player, Period period) { return player.seasons[std::size_t(period)]; }

Count valueIn(const Account::Season::Scores& scores, int id) { return scores.contains(id) ? scores.at(id) : 0; }

Count playersScore(const Account& player, Period period, int season, const Contest& contest) {
  const Account::Season& kept = seasonOf(player, period);
  if (season == kept.number) return contest.counter(player) - valueIn(kept.before, contest.id);
  return season == kept.lastNumber ? valueIn(kept.lastScores, contest.id) : 0;
}

int daysPlayed(Period period, int season) {
  if (season < seasonNow(period)) return period == Period::week ? daysOfAWeek : daysOfAMonth;
  const engine::Date::Parts now = engine::Date::utcNow().parts();
  return period == Period::week ? (now.weekday + 6) % daysOfAWeek + 1 : std::min(now.day, daysOfAMonth);
}

// The stronger ones play more, but everybody has good and bad seasons. Even the last paid place is worth a third of
// the chapter's gold, so none of them is idle: it takes about two thirds of the best score.
Count rivalsScore(const Account& rival, Period period, int season, const Contest& contest) {
  Dice dice(engine::crc32(rival.nickname + joinIds({int(period), season, contest.id})));
  const Count keenness = 72 + rival.hero_info.front().r / 3, form = dice.between(75, 115);  // both in percent
  return contest.bestWeek * keenness * form * daysPlayed(period, season) / (100 * 100 * daysOfAWeek);
}

// Whether anything is paid.
bool settle(const GameServer& game, Account& account, Period period) {
  Account::Season& season = account.seasons[std::size_t(period)];
  Account::Season::Scores scores;
  const std::size_t paid = season.waiting.size();
  for (const int id : listedRankings(game.tables)) {
    const RewardRankUser own = rowOf(rankingOf(game, account, period, season.number, id), account.nickname);
    scores[id] = own.score;
    if (own.rank > 0 && own.rank <= ranking::lastPaidPlace) season.waiting.push_back({id, own.rank});
  }
  season.lastNumber = season.number;
  season.lastScores = scores;
  return season.waiting.size() > paid;
}

}  // namespace

int seasonNow(Period period) {
  const engine::Date::Parts now = engine::Date::utcNow().parts();
  return period == Period::week ? weekOf(today()) : 12 * now.year + now.month;
}

std::vector<int> listedRankings(const GameTables& tables) {
  std::vector<int> ids;
  for (const WeeklyRewardScript& row : tables.rankings)
    if (!WeeklyRewardScript::IsRemoveID(row.id)) ids.push_back(row.id);
  return ids;
}

std::vector<RewardRankUser> rankingOf(const GameServer& game, const Account& caller, Period period, int season,
                                      int id) {
  const Contest* const contest = std::ranges::find(contests, id, &Contest::id);
  if (contest == std::end(contests)) return {};
  std::vector<RewardRankUser> rows;
  const auto enter = [&rows](const Account& player, Count score) {
    if (score > 0) rows.push_back({0, player.nickname, int(std::min<Count>(score, INT_MAX))});
  };
  for (const auto& [nickname, stored] : game.accounts.all())
    enter(stored, playersScore(nickname == caller.nickname ? caller : stored, period, season, *contest));
  for (const Account& rival : game.rivals) enter(rival, rivalsScore(rival, period, season, *contest));

  std::ranges::stable_sort(rows, std::greater(), &RewardRankUser::score);
  for (std::size_t i = 0; i < rows.size(); ++i)
    rows[i].rank = i > 0 && rows[i].score == rows[i - 1].score ? rows[i - 1].rank : int(i) + 1;
  return rows;
}

RewardRankUser rowOf(const std::vector<RewardRankUser>& ranking, const std::string& nickname) {
  const auto row = std::ranges::find(ranking, nickname, &RewardRankUser::nickname);
  return row == ranking.end() ? RewardRankUser() : *row;
}

bool settleSeasons(const GameServer& game, Account& account) {
  bool hasBegun = false;
  for (const Period period : {Period::week, Period::month}) {
    Account::Season& season = account.seasons[std::size_t(period)];
    const int now = seasonNow(period);
    if (season.number == now) continue;
    hasBegun = true;
    const bool isOver = season.number > 0 && season.number < now;  // else the clock was ahead
    if (isOver && !season.settled.has(season.number) && settle(game, account, period))
      season.settled.add(season.number);
    season.number = now;
    const Account::Season::Scores goesOn = now == season.lastNumber ? season.lastScores : Account::Season::Scores();
    for (const Contest& contest : contests)
      season.before[contest.id] = contest.counter(account) - valueIn(goesOn, contest.id);
  }
  return hasBegun;
}

Goods prizesFor(const std::vector<RewardData>& places) {
  Goods goods;
  for (const RewardData& place : places)
    for (const ranking::Prize& prize : ranking::prizes)
      if (place.rank >= prize.firstPlace && place.rank <= prize.lastPlace)
        goods.AddGold(prize.gold).AddChip(prize.chip);
  return goods;
}

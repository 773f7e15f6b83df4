#include "server/seasons.h"

#include <climits>

#include "core/base/id_list.h"
#include "engine/base/bytes.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rules/rankings.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/game_server.h"
#include "server/keep.h"

namespace {

using Count = std::int64_t;
using Scores = Account::Season::Scores;

constexpr int daysOfAWeek = 7, countedDaysOfAMonth = 30;
constexpr std::chrono::seconds whileItRuns(5), onceItIsOver(600);

struct Contest {
  int id;
  Count (*counter)(const Account& player);
  int bestWeek;  // approximate score of the best rival
};
constexpr Contest contests[] = {
    {101, [](const Account& p) -> Count { return p.exp; }, 1100},
    {102, [](const Account& p) -> Count { return p.school_record_info.BallOpen + p.school_record_info.BallSuperOpen; },
     3000},
    {201, [](const Account& p) -> Count { return p.record_info.TotalWorldWin + p.record_info.TotalWorldChallengeWin; },
     600},
    {301, [](const Account& p) -> Count { return p.record_info.TotalLeagueWin; }, 90},
    {302, [](const Account& p) -> Count { return p.record_info.TotalLeagueKill; }, 520},
    {401, [](const Account& p) { return p.roundsHeld; }, 150},  // five runs a day of five rounds each make 175 a week
    {501, [](const Account& p) { return p.summonDamage; }, 12'000'000},
};

const Account::Season& seasonOf(const Account& player, Period period) { return player.seasons[std::size_t(period)]; }

Count valueIn(const Scores& scores, int id) { return scores.contains(id) ? scores.at(id) : 0; }

// Returns the player's scores in another season than `kept.number`.
const Scores& pastScores(const Account::Season& kept, int season) {
  static const Scores none;
  if (season == kept.lastNumber) return kept.lastScores;
  const Scores* const found = kept.earlier.find(season);
  return found ? *found : none;
}

Count playersScore(const Account& player, Period period, int season, const Contest& contest) {
  const Account::Season& kept = seasonOf(player, period);
  if (season == kept.number) return contest.counter(player) - valueIn(kept.before, contest.id);
  return valueIn(pastScores(kept, season), contest.id);
}

// Returns the length of a month; `season` is its number in seasonNow.
int daysOfMonth(int season) {
  const std::chrono::year year((season - 1) / 12);
  const std::chrono::month month(unsigned((season - 1) % 12) + 1);
  return int(unsigned((year / month / std::chrono::last).day()));
}

int daysPlayed(Period period, int season) {
  const bool isOver = season < seasonNow(period);
  const engine::Date::Parts now = engine::Date::utcNow().parts();
  if (period == Period::week) return isOver ? daysOfAWeek : (now.weekday + 6) % daysOfAWeek + 1;
  return std::min(isOver ? daysOfMonth(season) : now.day, countedDaysOfAMonth);
}

// Computes a rival's score. Stronger rivals score more, and each has better and worse seasons. All of them score enough
// that the last paid place takes about two thirds of the best score, because even that place pays a third of the gold
// that the world map brings.
Count rivalsScore(const Account& rival, Period period, int season, const Contest& contest) {
  Dice dice(engine::crc32(rival.nickname + joinIds({int(period), season, contest.id})));
  const Count keenness = 72 + rival.hero_info.front().r / 3, form = dice.between(75, 115);  // both in percent
  return contest.bestWeek * keenness * form * daysPlayed(period, season) / (100 * 100 * daysOfAWeek);
}

void settle(const GameServer& game, Account& account, Period period) {
  Account::Season& season = account.seasons[std::size_t(period)];
  for (const int id : listedRankings(game.tables)) {
    const Ranking::Row own = rankingOf(game, account, period, season.number, id).own();
    if (own.place > 0 && own.place <= ranking::lastPaidPlace) season.waiting.push_back({id, own.place});
  }
}

// Ends the season that the player was in, and begins another one, or goes on with it if the system's clock has
// interrupted it. After a clock that was ahead, what the player has done meanwhile counts, too.
void change(Account& account, Account::Season& season, int now) {
  const bool isBack = season.number > now;
  const Scores known = pastScores(season, now);
  if (season.lastNumber != 0) season.earlier[season.lastNumber] = season.lastScores;
  season.earlier.erase(now);
  if (season.earlier.size() > periodsKept) season.earlier.erase(season.earlier.begin()->first);
  for (const Contest& contest : contests) {
    const Count counted = contest.counter(account), before = season.before[contest.id];
    season.lastScores[contest.id] = counted - before;
    season.before[contest.id] = (isBack ? before : counted) - valueIn(known, contest.id);
  }
  season.lastNumber = std::exchange(season.number, now);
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

int scoreIn(const GameServer& game, const Account& player, Period period, int season, int id) {
  const Contest* const contest = std::ranges::find(contests, id, &Contest::id);
  if (contest == std::end(contests)) return 0;
  const Count score = game.isRival(player) ? rivalsScore(player, period, season, *contest)
                                           : playersScore(player, period, season, *contest);
  return int(std::clamp<Count>(score, 0, INT_MAX));
}

Ranking rankingOf(const GameServer& game, const Account& caller, Period period, int season, int id) {
  const auto scoreOf = [=, &game](const Account& player) {
    const int score = scoreIn(game, player, period, season, id);
    return score > 0 ? std::optional(score) : std::nullopt;
  };
  // Results of past seasons have another name in the cache: what was cached shortly before the end isn't final.
  const bool isOver = season < seasonNow(period);
  const std::string name = (isOver ? "past season " : "season ") + joinIds({int(period), season, id});
  return {game, caller, name, scoreOf, isOver ? onceItIsOver : whileItRuns};
}

void settleSeasons(const GameServer& game, Account& account) {
  for (const Period period : {Period::week, Period::month}) {
    Account::Season& season = account.seasons[std::size_t(period)];
    const int now = seasonNow(period);
    if (season.number == now) continue;
    if (season.number > 0 && season.number < now) settle(game, account, period);
    change(account, season, now);
  }
}

Goods prizesFor(const std::vector<RewardData>& places) {
  Goods goods;
  for (const RewardData& place : places)
    for (const ranking::Prize& prize : ranking::prizes)
      if (place.rank >= prize.firstPlace && place.rank <= prize.lastPlace)
        goods.AddGold(prize.gold).AddChip(prize.chip);
  return goods;
}

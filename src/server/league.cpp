#include "server/league.h"

#include "engine/base/format.h"
#include "rules/league.h"
#include "rules/letters.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/game_server.h"
#include "server/keep.h"
#include "server/ranking.h"
#include "server/rewards.h"

namespace {

using Week = Account::League::Week;

constexpr int weeksPaid = letter::kept / std::chrono::weeks(1);  // mail for earlier weeks would have expired by now

int fade(int points) { return points - points / league::weeklyLossDivisor; }

void remember(Account::League& league) { keepLast(league.earlier, {league.week, league.points}, periodsKept); }

// The system's clock was ahead and is right again, or it is behind now: gives back the points that have faded since
// that week, and adds those won meanwhile.
void returnTo(int week, Account& account) {
  Account::League& league = account.league;
  const int known = pointsInWeek(account, week);
  int left = known;
  for (int past = week; past < league.week && fade(left) != left; ++past) left = fade(left);
  const bool isKnown = std::ranges::any_of(league.earlier, [week](const Week& each) { return each.number <= week; });
  remember(league);
  league.points = isKnown ? known + std::max(0, league.points - left) : std::max(known, league.points);
  league.week = week;
}

// Begins the next week. If the system's clock was behind, the player may have had more points in it.
void beginNextWeek(Account::League& league) {
  league.points = fade(league.points);
  ++league.week;
  for (const Week& each : league.earlier)
    if (each.number == league.week) league.points = std::max(league.points, each.points);
}

void payForWeek(const GameServer& game, Account& account) {
  const int points = account.league.points;
  if (points == 0) return;
  const int place = leagueRanking(game, account).placeOf(points);
  if (place == 1) crownLeader(account, engine::Date::utcNow());
  account.send(RecordTypes::Place::LeagueWeekend, rewards::leagueWeek(points), std::to_string(place));
}

}  // namespace

int pointsInWeek(const Account& player, int week) {
  const Account::League& league = player.league;
  if (league.week == 0) return league.points;  // a rival, who never stays away
  // The last week before; if the player has begun to play later, as the system's clock was ahead, the first one after.
  const auto nearness = [week](const Week& each) { return each.number <= week ? each.number : -each.number; };
  Week known{league.week, league.points};
  for (const Week& each : league.earlier | std::views::reverse)
    if (nearness(each) > nearness(known)) known = each;
  for (; known.number < week && fade(known.points) != known.points; ++known.number) known.points = fade(known.points);
  return known.points;
}

Ranking leagueRanking(const GameServer& game, const Account& caller) {
  const int week = caller.league.week;
  return {game, caller, "league " + std::to_string(week),
          [week](const Account& player) { return pointsInWeek(player, week); }};
}

void forfeitLeagueBattle(Account& account) {
  if (!account.battle || account.battle->kind != lineup::LEAGUE) return;
  account.battle.reset();
  account.league.points += rewards::leaguePoints(account.league.points, 0, false);
}

void crownLeader(Account& account, engine::Date day) {
  ++account.school_record_info.TotalLeagueOne;
  account.school_record_info.LeagueObtainDate = engine::format("{0:yyyy.MM.dd}", day.toUtc());
}

void settleLeague(const GameServer& game, Account& account) {
  const int now = weekOf(today());
  Account::League& league = account.league;
  if (league.week > now) returnTo(now, account);
  if (league.week != 0 && league.week < now) remember(league);
  while (league.week != 0 && league.week < now) {
    if (league.week >= now - weeksPaid) payForWeek(game, account);
    beginNextWeek(league);
  }
  league.week = now;
}

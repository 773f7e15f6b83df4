#include "server/league.h"

#include "engine/base/format.h"
#include "rules/league.h"
#include "rules/letters.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/game_server.h"
#include "server/ranking.h"
#include "server/rewards.h"

namespace {

constexpr int weeksPaid = letter::kept / std::chrono::weeks(1);  // mail for earlier weeks would have expired by now

int fade(int points) { return points - points / league::weeklyLossDivisor; }

void payForWeek(const GameServer& game, Account& account) {
  const int points = account.league.points;
  if (points == 0) return;
  const int place = leagueRanking(game, account).placeOf(points);
  if (place == 1) crownLeader(account, engine::Date::utcNow());
  account.send(RecordTypes::Place::LeagueWeekend, rewards::leagueWeek(points), std::to_string(place));
}

}  // namespace

int pointsInWeek(const Account& player, int week) {
  int points = player.league.points;
  if (player.league.week == 0) return points;  // a rival, who never stays away
  for (int past = player.league.week; past < week && fade(points) != points; ++past) points = fade(points);
  return points;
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
  int& week = account.league.week;
  for (; week != 0 && week < now; ++week) {
    if (week >= now - weeksPaid) payForWeek(game, account);
    account.league.points = fade(account.league.points);
  }
  week = now;
}

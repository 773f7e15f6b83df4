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

void endWeek(const GameServer& game, Account& account) {
  int& points = account.league.points;
  if (points == 0) return;
  const int place = leagueRanking(game, account).placeOf(points);
  if (place == 1) crownLeader(account, engine::Date::utcNow());
  account.send(RecordTypes::Place::LeagueWeekend, rewards::leagueWeek(points), std::to_string(place));
  points -= points / league::weeklyLossDivisor;
}

}  // namespace

Ranking leagueRanking(const GameServer& game, const Account& caller) {
  return {game, caller, "league", [](const Account& player) { return player.league.points; }};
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
  const int now = weekOf(today()), last = std::exchange(account.league.week, now);
  if (last == 0) return;
  for (int week = std::max(last, now - weeksPaid); week < now; ++week) endWeek(game, account);
}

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

constexpr int weeksPaid = letter::kept / std::chrono::weeks(1);  // mail of earlier ones would be deleted by now

void endWeek(const GameServer& game, Account& account) {
  int& points = account.league.points;
  if (points == 0) return;
  const int place = leagueRanking(game, account).placeOf(points);
  if (place == 1) crownLeader(account, engine::Date::utcNow());
  account.send(RecordTypes::Place::LeagueWeekend, rewards::leagueWeek(points), std::to_string(place));
  const int fading = points / league::fadingShare;
  points -= fading;
  account.league.faded += fading;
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
  Account::League& league = account.league;
  // Who hasn't been here since the league got a week of its own was last here on the account's day.
  const int last = league.week ? league.week : weekOf(account.day), now = weekOf(today());
  const bool isBack = now < last;  // the clock was ahead, or it is behind now
  if (isBack && !account.days.hasEarlier(today())) return;
  league.week = now;
  if (last == 0 || last == now) return;
  const int faded = std::exchange(league.faded, 0);
  if (isBack) league.points += faded;
  for (int week = std::max(last, now - weeksPaid); week < now; ++week)
    if (league.ended.add(week)) endWeek(game, account);
}

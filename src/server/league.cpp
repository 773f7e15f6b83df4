#include "server/league.h"

#include "engine/base/format.h"
#include "server/game_server.h"
#include "server/rewards.h"

namespace {

constexpr int fadingShare = 5;  // one point of so many

}  // namespace

void forfeitLeagueBattle(Account& account) {
  if (!account.battle || account.battle->kind != LineupManager::LEAGUE) return;
  account.battle.reset();
  account.league.points += rewards::leaguePoints(account.league.points, 0, false);
}

void crownLeader(Account& account, engine::Date day) {
  ++account.school_record_info.TotalLeagueOne;
  account.school_record_info.LeagueObtainDate = engine::format("{0:yyyy.MM.dd}", day.toUtc());
}

void settleLeagueWeek(const GameServer& game, Account& account) {
  int& points = account.league.points;
  if (points == 0) return;
  const auto ahead =
      std::ranges::count_if(game.players(), [&](const Account* other) { return other->league.points > points; });
  if (ahead == 0) crownLeader(account, engine::Date::utcNow());
  account.send(RecordTypes::Place::LeagueWeekend, rewards::leagueWeek(points), std::to_string(ahead + 1));
  points -= points / fadingShare;
}

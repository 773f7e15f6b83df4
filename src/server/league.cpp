#include "server/league.h"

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

void settleLeagueWeek(const GameServer& game, Account& account) {
  int& points = account.league.points;
  if (points == 0) return;
  const auto ahead =
      std::ranges::count_if(game.players(), [&](const Account* other) { return other->league.points > points; });
  account.send(RecordTypes::Place::LeagueWeekend, rewards::leagueWeek(points), std::to_string(ahead + 1));
  points -= points / fadingShare;
}

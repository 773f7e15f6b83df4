// Changes to a player's standing in the league outside of its battles: the end of a week, and battles that were left.
// The battles and the choice of opponents are in requests/league_requests.cpp.
#pragma once

#include "engine/base/date.h"

class GameServer;
class Ranking;
struct Account;

// Returns a player's points at the end of a week, or now if it is the current one. They fade each Monday, also while
// the player is away.
int pointsInWeek(const Account& player, int week);
// Ranks all players by their points in the week up to which the caller's are settled.
Ranking leagueRanking(const GameServer& game, const Account& caller);

// Counts the account's league battle as a defeat if it was never reported, because the player has left it.
void forfeitLeagueBattle(Account& account);
// Counts a week that the player has finished in first place, and stores its day for the banner that shows it.
void crownLeader(Account& account, engine::Date day);
// Settles each week that has ended since the last call: pays for the league points by mail, unless the mail would have
// expired by now, and takes some of the points away. Call this only at a login, for LeagueMain or when the player reads
// mail. After a battle the client shows by how much its points have changed, so they must not change for another reason
// meanwhile.
void settleLeague(const GameServer& game, Account& account);

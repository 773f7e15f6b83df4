// Changes to a player's standing in the league outside of its battles: the end of a week, and battles that were left.
// The battles and the choice of opponents are in requests/league_requests.cpp.
#pragma once

#include "engine/base/date.h"

class GameServer;
class Ranking;
struct Account;

// Ranks all players by their points.
Ranking leagueRanking(const GameServer& game, const Account& caller);

// Counts the account's league battle as a defeat if it was never reported, because the player has left it.
void forfeitLeagueBattle(Account& account);
// Counts a week that the player has finished in first place, and stores its day for the banner that shows it.
void crownLeader(Account& account, engine::Date day);
// Settles each week that has ended since the last call, unless its mail would have expired by now: pays for the league
// points by mail, and takes some of them away. Call this only at a login, for LeagueMain or when the player reads mail.
// After a battle the client shows by how much its points have changed, so they must not change for another reason
// meanwhile.
void settleLeague(const GameServer& game, Account& account);

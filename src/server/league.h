// Changes to a player's standing in the league outside of its battles: the end of a week, and battles that were left.
// The battles and the choice of opponents are in answers/league_answers.cpp.
#pragma once

#include "engine/base/date.h"

class GameServer;
class Ranking;
struct Account;

// Ranks all players by their points.
Ranking leagueRanking(const GameServer& game, const Account& caller);

// Counts a league battle that was never reported as lost, because the player has left it.
void forfeitLeagueBattle(Account& account);
// Counts a week that the player has finished in first place, and stores its day for the banner that shows it.
void crownLeader(Account& account, engine::Date day);
// Pays by mail for the league points of each week that has ended since the last call, and lets some of the points fade
// each time. Call this only when the client is about to receive its points, or reads its mail: after a battle, the
// client shows the difference to the points that it knows as the battle's result.
void settleLeague(const GameServer& game, Account& account);

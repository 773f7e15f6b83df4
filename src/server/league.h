// Changes to a player's standing in the league outside of its battles: the end of a week, and battles that were left.
// The battles and the choice of opponents are in answers/league_answers.cpp.
#pragma once

#include "engine/base/date.h"

class GameServer;
class Ranking;
struct Account;

// Ranks all players by their points.
Ranking leagueRanking(const GameServer& game, const Account& caller);

// A league battle that is still open when the player does something else was left, and is lost.
void forfeitLeagueBattle(Account& account);
// One more first place, and the day of the latest for the banner that tells it.
void crownLeader(Account& account, engine::Date day);
// Pays for the points of each week that has ended since, and some of them fade each time. The client takes the points
// that it knows from those after a battle for what the battle has brought. So this waits until the client is told them
// anew, or reads its mail.
void settleLeague(const GameServer& game, Account& account);

// Which enemies a battle holds, as far as the server has to know: by them it decides whether a round is held, and how
// much of a stage of the conquest a player has done.
#pragma once

#include <map>
#include <string>

class GameServer;
struct GameTables;

using Foes = std::map<int, int>;  // how many, by their row in the table

Foes foesInRound(const GameTables& tables, int round);        // of the defence
Foes foesOfStronghold(const GameTables& tables, int rounds);  // of the conquest: in its first rounds
Foes foesOn(const GameServer& game, const std::string& map);  // those who must fall there, as on "3-challenge_1"
int countOf(const Foes& foes);

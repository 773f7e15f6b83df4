// Counts the enemies of a battle. The server needs this to decide whether a round of the defence is held, and how much
// of a conquest's stage a player has done.
#pragma once

#include <map>
#include <string>

class GameServer;
struct GameTables;

using Foes = std::map<int, int>;  // number of enemies by unit id

Foes foesInRound(const GameTables& tables, int round);        // of the defence
Foes foesOfStronghold(const GameTables& tables, int rounds);  // in a conquest stronghold's first `rounds` rounds
Foes foesOn(const GameServer& game, const std::string& map);  // those that must fall on a map such as "3-challenge_1"
int countOf(const Foes& foes);

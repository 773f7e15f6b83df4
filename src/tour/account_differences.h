// What the client takes the player's account for, and what the server has.
#pragma once

#include <string>
#include <vector>

class GameServer;

// A line each. The server must rest.
std::vector<std::string> accountDifferences(GameServer& game);

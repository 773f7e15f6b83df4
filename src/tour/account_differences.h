// Compares the client's copy of the player's account with the server's.
#pragma once

#include <string>
#include <vector>

class GameServer;

// The differences, a line each. No request may be pending.
std::vector<std::string> accountDifferences(GameServer& game);

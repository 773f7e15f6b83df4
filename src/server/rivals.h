// Rivals: players simulated by the server, so that the league and the rankings are populated even with a single player.
#pragma once

#include <string>
#include <vector>

struct Account;
struct GameTables;

// The first rivals that makeRivals returns, from the weakest to the strongest, are the members of the server's own
// clan. The others, in the same order, fill the rankings.
constexpr std::size_t rivalsInFirstClan = 12;

std::vector<Account> makeRivals(const GameTables& tables);

// Rivals: players simulated by the server, so that the league and the rankings are populated even with a single player.
#pragma once

#include <vector>

struct Account;
struct GameTables;

// Size of the first of the server's own clans (community/clans.cpp). makeRivals returns its members first, from the
// weakest to the strongest, then all other rivals in the same order.
constexpr std::size_t rivalsInFirstClan = 12;

std::vector<Account> makeRivals(const GameTables& tables);

// The players of the house, so that the league and the rankings are alive on a machine with one player.
#pragma once

#include <string>
#include <vector>

struct Account;
struct GameTables;

// So many come first, from the weakest to the strongest. The others, in the same order, fill the lists.
constexpr std::size_t rivalsOfTheHouseClan = 12;

std::vector<Account> makeRivals(const GameTables& tables);

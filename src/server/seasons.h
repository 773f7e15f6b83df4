// The weekly and monthly rankings. A player's score is what one of the account's counters has grown by in the season;
// the rivals' scores are computed from the date. A player's season is settled at the first request after its end.
#pragma once

#include <vector>

#include "data/player/reward_data.h"
#include "server/goods.h"
#include "server/ranking.h"

struct Account;
class GameServer;
struct GameTables;

enum class Period { week = 0, month = 1 };

int seasonNow(Period period);
// Returns the ids of the rankings that are in use.
std::vector<int> listedRankings(const GameTables& tables);
int scoreIn(const GameServer& game, const Account& player, Period period, int season, int id);
// Ranks all players who have scored in that season.
Ranking rankingOf(const GameServer& game, const Account& caller, Period period, int season, int id);

// Begins the current week and month for an account, and settles the earlier ones. Call this before counting anything.
void settleSeasons(const GameServer& game, Account& account);
Goods prizesFor(const std::vector<RewardData>& places);

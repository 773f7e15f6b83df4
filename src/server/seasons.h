// The rankings of the week and of the month. A score is what one of the player's counters has grown by in that season;
// the rivals' scores follow from the calendar. A season is settled for each player when he first comes after its end.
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
// The ids of the rankings that are held.
std::vector<int> listedRankings(const GameTables& tables);
int scoreIn(const GameServer& game, const Account& player, Period period, int season, int id);
// All players who have scored in that season.
Ranking rankingOf(const GameServer& game, const Account& caller, Period period, int season, int id);

// Begins the present seasons for an account, before anything else is counted in it.
void settleSeasons(const GameServer& game, Account& account);
Goods prizesFor(const std::vector<RewardData>& places);

// What all modes do at the start and at the end of a battle.
#pragma once

#include "battle/flow/battle_end.h"
#include "server/battle_report.h"
#include "server/game_server.h"
#include "server/rewards.h"
#include "server/running_battle.h"

inline rewards::Luck luckOf(const GameServer::Call& call) { return {call.game.tables, call.game.dice}; }

// Starts a battle: takes its price and returns its seed. Replaces a battle that was never reported.
std::string startBattle(const GameServer::Call& call, const RunningBattle& battle, int price = 0);

struct EndedBattle : RunningBattle {
  BattleReport report;
  bool isWon = false;
};
// Ends the battle with the client's report. Refuses a report that isn't the session's next one, or isn't about the
// battle that was started.
EndedBattle endBattle(const GameServer::Call& call, lineup::Kind kind);

// Counts the battle in the statistics of the line-up's heroes. `v1` and `v2` say which battle it was: the stage and its
// challenge, the grade, the first and last of ten rounds, or the boss and its rank. Requests for statistics use the
// same values.
void countForHeroes(Account& account, lineup::Kind kind, bool won, int v1, int v2 = 0);
// Does the same, and counts the battle for the events. Conquests use countForHeroes, as no event counts them.
void countBattle(Account& account, lineup::Kind kind, bool won, int v1, int v2 = 0);
// Adds the goods to the account. Writes the gold, the balls, the first mod and the player's new experience into the
// reply.
void payOut(const GameServer::Call& call, const Goods& goods, BattleRewards& reply);
inline int firstOf(const std::vector<int>& ids) { return ids.empty() ? 0 : ids.front(); }

// Enters a score into the ranking of that name, such as "defence". Returns the ranking's top and the caller's places.
RankingInfo enterRanking(const GameServer::Call& call, const std::string& ranking, int score);
std::vector<TopRanking> topOf(const GameServer::Call& call, const std::string& ranking);

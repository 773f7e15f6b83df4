// What the start and the end of a battle are in every mode.
#pragma once

#include "battle/flow/battle_end.h"
#include "rules/errors.h"
#include "server/battle_report.h"
#include "server/game_server.h"
#include "server/rewards.h"
#include "server/running_battle.h"

// What came enciphered; refuses when it can't be read.
template <class Request>
typename Request::BinParameters parametersOf(const GameServer::Call& call) {
  const auto parameters = call.bin<typename Request::BinParameters>();
  require(parameters.has_value(), Error::BadRequest);
  return *parameters;
}

inline rewards::Luck luckOf(const GameServer::Call& call) { return {call.game.tables, call.game.dice}; }

// Takes the price, and returns the seed. A battle that was left unreported is forgotten.
std::string startBattle(const GameServer::Call& call, const RunningBattle& battle, int price = 0);

struct EndedBattle : RunningBattle {
  BattleReport report;
  bool isWon = false;
};
// Refuses a report that isn't the session's next one, or not of the battle that was started. Past this point nothing
// may refuse: the report counts.
EndedBattle endBattle(const GameServer::Call& call, lineup::Kind kind);

// Counts it for the heroes of the line-up. `v1` and `v2` are those by which the statistics are asked for it: the stage
// and its challenge, the grade, the first and last of ten rounds, the boss and its rank.
void countForHeroes(Account& account, lineup::Kind kind, bool won, int v1, int v2 = 0);
// The same, and for the events, which ask for no conquest.
void countBattle(Account& account, lineup::Kind kind, bool won, int v1, int v2 = 0);
// Credits the goods, and tells of them and of the experience.
void payOut(const GameServer::Call& call, const Goods& goods, BattleRewards& reply);
inline int firstOf(const std::vector<int>& ids) { return ids.empty() ? 0 : ids.front(); }

// Rankings by score go by a name.
RankingInfo enterRanking(const GameServer::Call& call, const std::string& ranking, int score);
std::vector<TopRanking> topOf(const GameServer::Call& call, const std::string& ranking);

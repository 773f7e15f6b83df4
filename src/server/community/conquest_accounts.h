// What the conquest takes from the accounts of its players, and brings them. The price of entering is a stake until the
// game is over.
#pragma once

#include <optional>
#include <string>

#include "modes/war_island/conquest/conquest_messages.h"
#include "server/community/running_conquest.h"

class GameServer;

class ConquestAccounts {
 public:
  ConquestAccounts(GameServer& game, Dice& dice) : game_(game), dice_(dice) {}

  // Each returns the gold.
  int takeStake(const std::string& nickname, int grade);  // refuses who isn't fit
  int returnStake(const std::string& nickname);
  int payLeaver(const std::string& nickname, const RunningConquest& game, bool isAway);  // then by mail

  // What a player has earned by the end waits in the account until the client can hear of it.
  void settle(const std::string& nickname, const RunningConquest& game);
  void handOver(const std::string& nickname, Net::WebSocket::ConquestResult& result);

  void countBattle(const std::string& nickname, int grade, bool won);
  void pay(const std::string& nickname, int gold);  // joins the stake
  std::optional<Net::WebSocket::ConquestStanding> standingOf(const std::string& nickname) const;

 private:
  GameServer& game_;
  Dice& dice_;
};

// What a conquest takes from and pays into its players' accounts. The price of entering is a stake until the game is
// over, so that it can be refunded.
#pragma once

#include <optional>
#include <string>

#include "modes/war_island/conquest/conquest_messages.h"
#include "server/community/running_conquest.h"

class GameServer;
struct Account;

// Settles a conquest that was ended by a stop of the server. The player gets what leaving would have brought, but at
// least what he has paid, as nobody chose to leave. Returns the stake to players who haven't fought.
void settleStoppedConquest(Account& account, const rewards::Luck& luck);

class ConquestAccounts {
 public:
  ConquestAccounts(GameServer& game, Dice& dice) : game_(game), dice_(dice) {}

  // These return the amount of gold.
  int takeStake(const std::string& nickname, int grade);  // refuses if the player may not enter this grade
  int returnStake(const std::string& nickname);
  int payLeaver(const std::string& nickname, const RunningConquest& game, bool isAway);  // sends it by mail if `isAway`

  // Stores what the player would get for leaving now. If the server stops, the next login settles it.
  void remember(const std::string& nickname, const rewards::Conquest& soFar);
  void settle(const std::string& nickname, const RunningConquest& game);
  void handOver(const std::string& nickname, Net::WebSocket::ConquestResult& result);  // pays what was settled

  void countBattle(const std::string& nickname, int grade, bool won);
  void pay(const std::string& nickname, int gold);   // takes gold, and adds it to the stake
  int balanceOf(const std::string& nickname) const;  // see ConquestLogin
  std::optional<Net::WebSocket::ConquestStanding> standingOf(const std::string& nickname) const;

 private:
  GameServer& game_;
  Dice& dice_;
};

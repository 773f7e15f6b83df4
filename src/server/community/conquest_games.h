// Handles the messages of players in running conquests, and reports and pays the results. The rules are in
// RunningConquest.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "server/community/conquest_room.h"

class ConquestAccounts;
class GameServer;

class ConquestGames {
 public:
  using Peer = SocketServer::Peer;

  ConquestGames(const SocketServer& sockets, GameServer& server, Dice& dice, ConquestAccounts& accounts)
      : sockets_(sockets), server_(server), dice_(dice), accounts_(accounts) {}

  void begin(ConquestRoom& room) const;
  void advanceTime(ConquestRoom& room);

  // These handle what a player of the room does.
  void comeBack(ConquestRoom& room, const Peer& peer, bool fights) const;
  void beginBattle(ConquestRoom& room, const Peer& peer, int stage) const;
  // Stores the damage that the boss has taken so far in the player's battle, in case it breaks off.
  void setDamage(ConquestRoom& room, const Peer& peer, const std::vector<int>& damage) const;
  void endBattle(ConquestRoom& room, const Peer& peer, const std::string& packedLog,
                 const std::vector<int>& damage) const;
  void takeBackBattle(ConquestRoom& room, const Peer& peer) const;  // cancels a battle that the client has never begun
  void signal(ConquestRoom& room, const Peer& peer, int stage, ConquestGameData::SignalKind kind) const;
  void buyPoints(ConquestRoom& room, const Peer& peer) const;
  int payLeaver(ConquestRoom& room, const std::string& nickname);  // returns the gold

  // Sends the player the result of his last game, if he hasn't received it yet or if the client still awaits it.
  void deliver(const std::string& nickname, bool isAwaited);
  // Returns the reply to the last battle report of the player's last game, for a report that comes again or too late;
  // nullptr if the battle had no result.
  const Net::WebSocket::ConquestBattleEnd* lastGain(const std::string& nickname) const;
  void forgetEnding(const std::string& nickname);

 private:
  struct Ending {
    Net::WebSocket::ConquestResult result = {};
    std::optional<Net::WebSocket::ConquestBattleEnd> gain = {};  // of the player's last battle
    bool isTold = false;
  };

  void tell(ConquestRoom& room) const;
  void remember(const ConquestRoom& room) const;
  void payInFull(const ConquestRoom& room, const std::string& nickname);

  const SocketServer& sockets_;
  GameServer& server_;
  Dice& dice_;
  ConquestAccounts& accounts_;
  std::map<std::string, std::optional<Ending>> endings_;  // by player: the end of the last game
};

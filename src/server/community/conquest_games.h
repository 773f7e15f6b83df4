// The games of the parties: what their players say in them, and how their end is told and paid. By what rules they go
// stands in RunningConquest.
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
  void passTime(ConquestRoom& room);

  // Of a player of that room.
  int comeBack(ConquestRoom& room, const Peer& peer, bool fights) const;  // returns the stage of a battle that is lost
  void beginBattle(ConquestRoom& room, const Peer& peer, int stage) const;
  // What it has lost until now, in the same battle.
  void strikeBoss(ConquestRoom& room, const Peer& peer, const ConquestGameData::Blows& told) const;
  void endBattle(ConquestRoom& room, const Peer& peer, const std::string& packedLog) const;
  void takeBackBattle(ConquestRoom& room, const Peer& peer) const;  // for the player it has never begun
  void signal(ConquestRoom& room, const Peer& peer, int stage, ConquestGameData::SignalKind kind) const;
  void buyPoints(ConquestRoom& room, const Peer& peer) const;
  int payLeaver(ConquestRoom& room, const std::string& nickname);  // returns the gold

  // How a player's last game has ended.
  void deliver(const std::string& nickname, bool isAwaited);
  // The answer to a report that was sent before, when there is one.
  const Net::WebSocket::ConquestBattleEnd* lastGain(const std::string& nickname) const;
  void forgetEnding(const std::string& nickname);

 private:
  struct Ending {
    Net::WebSocket::ConquestResult result = {};
    std::optional<Net::WebSocket::ConquestBattleEnd> gain = {};  // of the player's last battle
    bool isTold = false;
  };

  void tell(ConquestRoom& room) const;
  void payInFull(const ConquestRoom& room, const std::string& nickname);

  const SocketServer& sockets_;
  GameServer& server_;
  Dice& dice_;
  ConquestAccounts& accounts_;
  std::map<std::string, std::optional<Ending>> endings_;  // of each player's last game
};

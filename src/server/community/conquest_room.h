// The room in which a party gathers for the conquest, and the game that it plays there.
#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "modes/war_island/conquest/conquest_messages.h"
#include "rules/conquest.h"
#include "server/community/running_conquest.h"
#include "server/community/socket_server.h"
#include "server/contains.h"

struct ConquestRoom {
  using Due = std::optional<double>;  // time on the server's stopwatch, in seconds

  int rank = 0;
  bool secret = false;
  std::string master = {};
  std::vector<std::string> members = {};  // empty: the room is closed
  std::set<std::string> ready = {}, invited = {}, banished = {};
  Due companionComes = {}, gameBegins = {}, answerDue = {};
  std::map<std::string, double> rivalsGetReady = {};
  std::map<std::string, double> away = {};  // players whose connection is lost, and the time when that happened

  std::optional<RunningConquest> game = {};         // set once the game has begun
  std::map<std::string, std::string> tickets = {};  // by player: the session's ticket when the last battle began
  // Results of the players' last battles, for clients that have missed the reply.
  std::map<std::string, Net::WebSocket::ConquestBattleEnd> gains = {};
  int told = 0;         // changes() of the game when the party was last told
  double lastTime = 0;  // time on the stopwatch when the game was last updated

  bool has(const std::string& nickname) const { return contains(members, nickname); }
  bool isFull() const { return members.size() >= conquest::mostMembers; }
  bool isAllReady() const {
    const auto isReady = [this](const std::string& one) { return one == master || ready.contains(one); };
    return members.size() > 1 && std::ranges::all_of(members, isReady);
  }

  template <class Message>
  void tell(const SocketServer& sockets, const Message& message) const {
    sockets.tell(SocketServer::Channel::Conquest, [this](const std::string& one) { return has(one); }, message);
  }
};

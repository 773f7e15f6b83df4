// The server's side of the three channels. A connection belongs to the one that it enters, as a player who is logged
// in. Frames bring no proof of who sends them, so the addresses that a login hands out hold the session's ticket.
// Messages are declared with the client's classes, as requests are, and refuse the same way. What is said lasts as long
// as the server runs.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <list>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/data/json.h"
#include "engine/net/http_server.h"
#include "engine/net/web_socket.h"
#include "net/web_socket_handler.h"

class Database;
class GameServer;
enum class Error;

class SocketServer {
 public:
  static constexpr const char* chatPath = "/chat";
  static constexpr const char* conquestPath = "/conquest";
  static constexpr const char* ticketName = "ticket";  // in the query

  enum class Channel { None, World, Clan, Conquest };

  // So that a single player isn't alone anywhere, a rival returns a greeting.
  static constexpr auto thinkingTime = std::chrono::seconds(2);
  static constexpr const char* greetingPhrase = "1";  // its id

  struct Peer {
    engine::WebSocket* socket;
    Database* database;
    std::string ticket, network;
    Channel channel = Channel::None;
    std::string nickname = {};

    template <class Message>
    void send(const Message& message) const {
      sendFrame(frameOf(message));
    }
    void refuse(const std::string& name, Error error) const;
    void sendFrame(const std::string& frame) const;  // once what it tells is saved
  };

  // Of all that a client may say, each message has a few.
  struct Said {
    std::string nickname, msg, data, battle_log, worn, torn;
    std::int64_t time = 0;
    int kind = 0, place = 0, mod_id = 0, item_id = 0, rank = 0, stage = 0, wounds = 0;
    bool secret = false, ready = false, awaits_result = false, fights = true;
    FIELDS(nickname, msg, data, battle_log, worn, torn, time, kind, place, mod_id, item_id, rank, stage, wounds, secret,
           ready, awaits_result, fights)
  };
  using Listener = std::function<void(const Peer& from, const Said& said)>;

  explicit SocketServer(GameServer& game);

  void accept(engine::WebSocket& socket, const engine::HttpServer::Request& request);
  void dismiss(const std::string& nickname);  // closes all of that player's connections

  // The message with which one enters a channel, and those that are heard there afterwards.
  template <class Message>
  void onEntry(Channel channel, Listener listener) {
    rules_[Message::Name()] = {channel, true, std::move(listener)};
  }
  template <class Message>
  void on(Channel channel, Listener listener) {
    rules_[Message::Name()] = {channel, false, std::move(listener)};
  }
  void onExit(Channel channel, std::function<void(const std::string& nickname)> listener) {
    exits_[channel] = std::move(listener);
  }

  // To those on a channel whom it concerns.
  using Audience = std::function<bool(const std::string& nickname)>;
  template <class Message>
  void tell(Channel channel, const Audience& audience, const Message& message) const {
    const std::string frame = frameOf(message);
    for (const Peer& peer : peers_)
      if (peer.channel == channel && audience(peer.nickname)) peer.sendFrame(frame);
  }
  bool isOn(Channel channel, const std::string& nickname) const;

  // In the world chat; no client may say this.
  std::function<void(const std::string& nickname, int reward)> announceWeekReward;
  // Whose conquest runs, so that a room still holds the stake.
  std::function<bool(const std::string& nickname)> playsConquest;
  // Does what has become due in the channels. Each clock brings its own transactions.
  void passTime() const {
    for (const std::function<void()>& clock : clocks) clock();
  }
  std::vector<std::function<void()>> clocks;
  // Any thread may set it, and a rival tells the world chat of a find before its time.
  std::atomic<bool> isFindDue = false;
  std::size_t mostPeers = 1000;

 private:
  struct Rule {
    Channel channel;
    bool isEntry;
    Listener listener;
  };

  template <class Message>
  static std::string frameOf(const Message& message) {
    return engine::toJson(WebSocketHandler{Message::Name(), engine::toJson(message), std::nullopt});
  }

  void makeRoom() const;
  bool closeOne(bool hasEntered) const;
  void hear(Peer& peer, std::string_view text);
  void enter(Peer& peer, Channel channel, const std::string& nickname);
  void leave(Peer& peer);

  GameServer& game_;
  bool hasHeardBabble_ = false;                  // what the server can't use; strangers could fill the log with it
  std::list<Peer> peers_;                        // who has been silent for longest stands first
  std::unordered_map<std::string, Rule> rules_;  // by the message's name
  std::unordered_map<Channel, std::function<void(const std::string&)>> exits_;
};

void hearChats(SocketServer& sockets, GameServer& game);
void hearConquest(SocketServer& sockets, GameServer& game);

// The web sockets of the world chat, the clan chats and the conquest. Each socket belongs to a logged-in player: its
// URL, from the login's reply, contains a ticket of the session. The first message enters one of the channels. Each
// handler is registered for one of the client's message classes, and throws a Refusal to refuse a message.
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
  static constexpr const char* ticketName = "ticket";  // name of the ticket in the URL's query

  enum class Channel { None, World, Clan, Conquest };

  // A rival answers a player's greeting after thinkingTime, so that a single player isn't alone.
  static constexpr auto thinkingTime = std::chrono::seconds(2);
  static constexpr const char* greetingPhrase = "1";  // id of the phrase "Hello" in the table "macro"

  struct Peer {
    engine::WebSocket* socket;
    Database* database;
    std::string ticket;
    Channel channel = Channel::None;
    std::string nickname = {};

    template <class Message>
    void send(const Message& message) const {
      sendFrame(frameOf(message));
    }
    void refuse(const std::string& name, Error error) const;
    void sendFrame(const std::string& frame) const;  // sends the frame after the running transaction is saved
  };

  // The fields of all messages from clients; each message has a few.
  struct Said {
    std::string nickname, msg, data, battle_log, damage;
    std::int64_t time = 0;
    int kind = 0, place = 0, mod_id = 0, item_id = 0, rank = 0, stage = 0;
    bool secret = false, ready = false, awaits_result = false, fights = true, leaves = false;
    FIELDS(nickname, msg, data, battle_log, damage, time, kind, place, mod_id, item_id, rank, stage, secret, ready,
           awaits_result, fights, leaves)
  };
  using Listener = std::function<void(const Peer& from, const Said& said)>;

  explicit SocketServer(GameServer& game);

  void accept(engine::WebSocket& socket, const engine::HttpServer::Request& request);
  void closeSockets(const std::string& nickname);  // closes all of the player's sockets

  // onEntry registers the message that enters a channel, `on` the messages that are handled there afterwards.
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

  // Sends a message to the players on a channel for whom `audience` returns true.
  using Audience = std::function<bool(const std::string& nickname)>;
  static Audience only(const std::string& one) {
    return [one](const std::string& nickname) { return nickname == one; };
  }
  template <class Message>
  void tell(Channel channel, const Audience& audience, const Message& message) const {
    const std::string frame = frameOf(message);
    for (const Peer& peer : peers_)
      if (peer.channel == channel && audience(peer.nickname)) peer.sendFrame(frame);
  }
  bool isOn(Channel channel, const std::string& nickname) const;

  // Announces a weekly reward in the world chat. Clients can't send this message.
  std::function<void(const std::string& nickname, int reward)> announceWeekReward;
  // Whether the player is in a room of the conquest, which then holds the player's stake.
  std::function<bool(const std::string& nickname)> hasConquestRoom;
  // Calls each of `clocks`. They do what is due in the channels and for the clans and the database, each in
  // transactions of its own.
  void advanceTime() const {
    for (const std::function<void()>& clock : clocks) clock();
  }
  std::vector<std::function<void()>> clocks;
  // Set by tests and the tour, from any thread, to have a rival announce a find in the world chat at once.
  std::atomic<bool> isFindDue = false;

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

  void handleFrame(Peer& peer, std::string_view text);
  void enter(Peer& peer, Channel channel, const std::string& nickname);
  void leave(Peer& peer);

  GameServer& game_;
  std::list<Peer> peers_;
  std::unordered_map<std::string, Rule> rules_;  // by the message's name
  std::unordered_map<Channel, std::function<void(const std::string&)>> exits_;
};

void registerChatHandlers(SocketServer& sockets, GameServer& game);
void registerConquestHandlers(SocketServer& sockets, GameServer& game);

// The game server's side of the requests, for one machine. An operation is declared with the very class that the client
// sends, and fills the record that the client will read:
//
//   game.answer<SessionCheck>([](const GameServer::Call&, SessionCheck& reply) { reply.connect = true; });
//
// It works on the server's thread alone.
#pragma once

#include <functional>
#include <unordered_map>

#include "engine/net/http_server.h"
#include "net/encrypted.h"
#include "net/http_agent.h"

class GameServer {
 public:
  struct Session {
    std::string key;     // hex
    int packetBase = 0;  // see HttpAgent::GET_PACKET_NUMBER
  };

  // What came, from whom.
  struct Call {
    const engine::http::Fields& form;
    Session& session;

    std::string text(std::string_view name) const;  // empty when there is no such field
    int number(std::string_view name) const;        // 0 then
    // What came enciphered; none when it is damaged.
    template <class Record>
    std::optional<Record> bin() const {
      return Decrypt<Record>(text("bin"), session.key);
    }
  };

  GameServer();

  template <class T>
  void answer(std::function<void(const Call& call, T& reply)> operation) {
    operations_[HttpAgent::NAME<T>()] = [operation = std::move(operation)](const Call& call) {
      T reply;
      operation(call, reply);
      return engine::toJson(reply);
    };
  }

  engine::HttpServer::Response operator()(const engine::HttpServer::Request& request);

 private:
  engine::HttpServer::Response exchangeKey(const engine::http::Fields& form);

  std::unordered_map<std::string, Session> sessions_;  // by cookie
  std::unordered_map<std::string, std::function<std::string(const Call&)>> operations_;
};

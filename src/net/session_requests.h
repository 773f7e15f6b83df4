// Requests about the installation, the servers and the session.
#pragma once

#include "net/server_request.h"

// Reports that the game starts on this device for the first time.
struct New : ServerRequest<New> {
  static void Request() { HttpAgent::NEW()->RequestNew<New>(); }
  void Failed() override {}
};

// The game servers, of which the player may choose one.
struct ServerList : ServerRequest<ServerList> {
  struct Server {
    std::string game_code;
    std::string state;  // completes the key of its text, "PATCH_SERVER_STATE_..."
    FIELDS(game_code, state)
  };
  std::vector<Server> list;
  FIELDS_WITH(HttpHandler, list)

  static void Request(const Callback& callback) { HttpAgent::NEW()->RequestAuth({}, callback); }
  void Failed() override {}
};

// Keeps the session alive. If it is lost, HttpAgent tells the player, as after any request; other errors aren't shown.
struct SessionCheck : ReadRequest<SessionCheck> {
  static constexpr bool isQuiet = true;
  bool connect = false;
  FIELDS_WITH(HttpHandler, connect)

  static void Request() {
    if (!HttpAgent::SESSION.empty()) Post();
  }
  void Failed() override {}
};

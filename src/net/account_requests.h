// What the options ask of the server. So far no server answers: the callbacks never run.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "net/http_handler.h"

// Which push messages the player wants: "on" for each.
struct PushChange : HttpHandler {
  std::optional<std::string> advertising, notice, mission_complete, warisland;
  FIELDS_WITH(HttpHandler, advertising, notice, mission_complete, warisland)

  using Callback = std::function<void(const PushChange& reply)>;
  static void Request(const std::string& kind, bool isOn, Callback callback);
};

// Begins the account's game anew.
struct InitAccount : HttpHandler {
  using Callback = std::function<void(const InitAccount& reply)>;
  static void Request(Callback callback);
};

// Leaves the guest's game for the one of another account.
struct GuestToMoveGoogle : HttpHandler {
  static void Request(const std::string& token);
};
struct GuestToMoveFacebook : HttpHandler {
  static void Request(const std::string& token);
};

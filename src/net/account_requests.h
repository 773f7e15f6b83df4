// What the options ask of the server.
#pragma once

#include <optional>
#include <string>

#include "net/server_request.h"

// Which push messages the player wants. The reply tells what holds now: "on", or something else.
struct PushChange : ServerRequest<PushChange> {
  std::optional<std::string> advertising, notice, mission_complete, warisland;
  FIELDS_WITH(HttpHandler, advertising, notice, mission_complete, warisland)

  static void Request(const std::string& kind, bool isOn, const Callback& callback) {
    Post({{"kind", kind}, {"agree", isOn ? "on" : "off"}}, callback);
  }
  void Failed() override {}  // the switch goes back
};

// The following need an account, which nobody has so far: their callbacks never run.

// Begins the account's game anew.
struct InitAccount : ServerRequest<InitAccount> {
  static void Request(Callback callback);
};

// Leaves the guest's game for the one of another account.
struct GuestToMoveGoogle : ServerRequest<GuestToMoveGoogle> {
  static void Request(const std::string& token);
};
struct GuestToMoveFacebook : ServerRequest<GuestToMoveFacebook> {
  static void Request(const std::string& token);
};

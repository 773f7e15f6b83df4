// What the options ask of the server. So far no server answers: the callbacks never run.
#pragma once

#include <optional>
#include <string>

#include "net/server_request.h"

// Which push messages the player wants: "on" for each.
struct PushChange : ServerRequest<PushChange> {
  std::optional<std::string> advertising, notice, mission_complete, warisland;
  FIELDS_WITH(HttpHandler, advertising, notice, mission_complete, warisland)

  static void Request(const std::string& kind, bool isOn, Callback callback);
};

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

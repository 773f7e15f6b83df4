// Requests of a logged-in player about the account itself.
#pragma once

#include <optional>
#include <string>

#include "net/server_request.h"

// Registers the device's id for push messages.
struct FcmRegister : ServerRequest<FcmRegister> {
  static void Request(const std::string& nickname, const std::string& reg_id);
  void Failed() override {}
};

// Switches a kind of push messages. The reply has the new states: "on", or another text for off.
struct PushChange : ServerRequest<PushChange> {
  std::optional<std::string> advertising, notice, mission_complete, warisland;
  FIELDS_WITH(HttpHandler, advertising, notice, mission_complete, warisland)

  static void Request(const std::string& kind, bool isOn, const Callback& callback) {
    Post({{"kind", kind}, {"agree", isOn ? "on" : "off"}}, callback);
  }
  void Failed() override {}  // the caller resets the switch
};

// Resets the account's game.
struct InitAccount : ServerRequest<InitAccount> {
  std::string init_time;
  FIELDS_WITH(HttpHandler, init_time)

  static void Request(const Callback& callback) { Post({}, callback); }
};

// The game of another account, as described in `D` after the error AccountTaken.
struct AccountData {
  std::string last_login;
  std::string nickname;
  int exp = 0;
  int count = 0;    // number of products bought in that game
  int t_count = 0;  // number of products bought in the guest's game
  FIELDS(last_login, nickname, exp, count, t_count)
};

// Links a guest's game to an account at a sign-in service. If that account already has a game, the error is
// AccountTaken, and the caller offers to switch to that game.
struct GuestToGoogle : ServerRequest<GuestToGoogle> {
  std::string change_time;
  FIELDS_WITH(HttpHandler, change_time)

  static void Request(const std::string& token, const Callback& callback) { Post({{"token", token}}, callback); }
  void Succeed() override;
  void Failed() override;
};

struct GuestToFacebook : ServerRequest<GuestToFacebook> {
  std::string change_time;
  FIELDS_WITH(HttpHandler, change_time)

  static void Request(const std::string& token, const Callback& callback) { Post({{"access_token", token}}, callback); }
  void Succeed() override;
  void Failed() override;
};

// Leaves the guest's game and switches to the game of another account.
struct GuestToMoveGoogle : ServerRequest<GuestToMoveGoogle> {
  std::string change_time;
  FIELDS_WITH(HttpHandler, change_time)

  static void Request(const std::string& token, const Callback& callback = {}) { Post({{"token", token}}, callback); }
  void Succeed() override;
};

struct GuestToMoveFacebook : ServerRequest<GuestToMoveFacebook> {
  std::string change_time;
  FIELDS_WITH(HttpHandler, change_time)

  static void Request(const std::string& token, const Callback& callback = {}) {
    Post({{"access_token", token}}, callback);
  }
  void Succeed() override;
};

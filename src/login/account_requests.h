// What a player who is logged in asks about the account itself.
#pragma once

#include <optional>
#include <string>

#include "net/server_request.h"

// Under which name push messages reach the player.
struct FcmRegister : ServerRequest<FcmRegister> {
  static void Request(const std::string& nickname, const std::string& reg_id);
  void Failed() override {}
};

// Which push messages the player wants. The reply tells what holds now: "on", or something else.
struct PushChange : ServerRequest<PushChange> {
  std::optional<std::string> advertising, notice, mission_complete, warisland;
  FIELDS_WITH(HttpHandler, advertising, notice, mission_complete, warisland)

  static void Request(const std::string& kind, bool isOn, const Callback& callback) {
    Post({{"kind", kind}, {"agree", isOn ? "on" : "off"}}, callback);
  }
  void Failed() override {}  // the switch goes back
};

// Begins the account's game anew.
struct InitAccount : ServerRequest<InitAccount> {
  std::string init_time;
  FIELDS_WITH(HttpHandler, init_time)
  bool isReceipt() const override { return true; }

  static void Request(const Callback& callback) { Post({}, callback); }
};

// The guest's game becomes that of another account. When this has one already, the error is AccountTaken, `D` describes
// it, and the caller offers to move there.
struct AccountData {
  std::string last_login;
  std::string nickname;
  int exp = 0;
  int count = 0;    // purchases there
  int t_count = 0;  // and in the present game
  FIELDS(last_login, nickname, exp, count, t_count)
};

struct GuestToGoogle : ServerRequest<GuestToGoogle> {
  std::string change_time;
  FIELDS_WITH(HttpHandler, change_time)
  bool isReceipt() const override { return true; }

  static void Request(const std::string& token, const Callback& callback) { Post({{"token", token}}, callback); }
  void Succeed() override;
  void Failed() override;
};

struct GuestToFacebook : ServerRequest<GuestToFacebook> {
  std::string change_time;
  FIELDS_WITH(HttpHandler, change_time)
  bool isReceipt() const override { return true; }

  static void Request(const std::string& token, const Callback& callback) { Post({{"access_token", token}}, callback); }
  void Succeed() override;
  void Failed() override;
};

// Leaves the guest's game for the one of another account.
struct GuestToMoveGoogle : ServerRequest<GuestToMoveGoogle> {
  std::string change_time;
  FIELDS_WITH(HttpHandler, change_time)
  bool isReceipt() const override { return true; }

  static void Request(const std::string& token, const Callback& callback = {}) { Post({{"token", token}}, callback); }
  void Succeed() override;
};

struct GuestToMoveFacebook : ServerRequest<GuestToMoveFacebook> {
  std::string change_time;
  FIELDS_WITH(HttpHandler, change_time)
  bool isReceipt() const override { return true; }

  static void Request(const std::string& token, const Callback& callback = {}) {
    Post({{"access_token", token}}, callback);
  }
  void Succeed() override;
};

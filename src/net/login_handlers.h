// The kinds of account that a player may have. So far one can only leave them.
#pragma once

#include <string>

#include "engine/base/event.h"

class ILoginHandler {
 public:
  virtual ~ILoginHandler() = default;

  virtual void logout() {}
  // Links the guest's account to this one.
  virtual void changeAccount() {}
};

class GuestLoginHandler : public ILoginHandler {};

// When a link fails because that account has a game of its own, `changeFailCallback` hears of it: what the server tells
// about that game, and the token of the sign-in.
class GoogleLoginHandler : public ILoginHandler {
 public:
  static inline engine::Event<const std::string&, const std::string&> changeFailCallback;

  void logout() override;
  void changeAccount() override;
};

class FacebookLoginHandler : public ILoginHandler {
 public:
  static inline engine::Event<const std::string&, const std::string&> changeFailCallback;

  void logout() override;
  void changeAccount() override;
};

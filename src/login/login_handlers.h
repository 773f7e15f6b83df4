// The kinds of accounts, with a common interface. Handlers have no state, as they may be destroyed before their service
// responds.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "login/log_in_handler.h"

class ILoginHandler {
 public:
  using FailCallback = std::function<void(const std::string& code)>;

  static std::unique_ptr<ILoginHandler> For(LogInHandler::LOGIN_TYPE type);  // NONE: a guest's handler
  virtual ~ILoginHandler() = default;

  // `IsAskLoginUI`: the player has just chosen this kind of account, so the service may show its login screen.
  virtual void login(const std::string& id, const FailCallback& failCallback, bool IsAskLoginUI) = 0;
  virtual void logout() {}
  virtual void Register(const std::string& nickname) = 0;
  // Links the guest's game to an account of this kind.
  virtual void changeAccount() {}
};

class GuestLoginHandler : public ILoginHandler {
 public:
  void login(const std::string& id, const FailCallback& failCallback, bool IsAskLoginUI) override;
  void Register(const std::string& nickname) override;
};

// For developers: logs in as the player whose nickname is `id`.
class TestLoginHandler : public GuestLoginHandler {
 public:
  void login(const std::string& id, const FailCallback& failCallback, bool IsAskLoginUI) override;
};

// If linking fails because the chosen account already has a game, `changeFailCallback` gets the server's description of
// that game, and the token of the sign-in.
class GoogleLoginHandler : public ILoginHandler {
 public:
  static inline engine::Event<const std::string&, const std::string&> changeFailCallback;

  void login(const std::string& id, const FailCallback& failCallback, bool IsAskLoginUI) override;
  void logout() override;
  void Register(const std::string& nickname) override;
  void changeAccount() override;
};

class FacebookLoginHandler : public ILoginHandler {
 public:
  static inline engine::Event<const std::string&, const std::string&> changeFailCallback;

  void login(const std::string& id, const FailCallback& failCallback, bool IsAskLoginUI) override;
  void logout() override;
  void Register(const std::string& nickname) override;
  void changeAccount() override;
};

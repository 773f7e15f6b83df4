// The requests of a login. First an existing account is authenticated, or a new one registered; both return a one-time
// password. With it, `Login` fetches the player's data.
#pragma once

#include <functional>
#include <string>

#include "net/encrypted.h"
#include "net/server_request.h"

// Gets the error code of a refused login (AccountLogin), which doesn't show the error itself.
using LoginFailCallback = std::function<void(const std::string& code)>;

// Asks whether this device has a guest account. If not, the error is Error::NotFound.
struct CheckAccount : ServerRequest<CheckAccount> {
  std::string platform;
  std::string id;  // the guest's id
  FIELDS_WITH(HttpHandler, platform, id)

  static void Request(const Callback& callback) { HttpAgent::NEW()->RequestAuth({}, callback); }
  void Failed() override;
};

// Base class of the logins with the three kinds of accounts.
struct AccountLogin : HttpHandler {
  std::string bin;
  FIELDS_WITH(HttpHandler, bin)
  using BinResult = EncryptedMap;  // has the key "otp"

  void Failed() override;

  static inline LoginFailCallback failCallback;  // for the latest login; called once

 protected:
  std::string otp() const;
};

struct GuestLogin : AccountLogin {
  struct BinParameters {
    std::string id;
    FIELDS(id)
  };
  static void Request(const std::string& id, const LoginFailCallback& failed);
  void Succeed() override;
};

struct GoogleLogin : AccountLogin {
  struct BinParameters {
    std::string token;
    FIELDS(token)
  };
  static void Request(const std::string& token, const LoginFailCallback& failed);
  void Succeed() override;
};

struct FacebookLogin : AccountLogin {
  struct BinParameters {
    std::string access_token;
    FIELDS(access_token)
  };
  static void Request(const std::string& access_token, const LoginFailCallback& failed);
  void Succeed() override;
};

struct GuestRegister : ServerRequest<GuestRegister> {
  std::string otp;
  std::string id;  // id of the new guest
  FIELDS_WITH(HttpHandler, otp, id)

  static void Request(const std::string& nickname) {
    HttpAgent::NEW()->RequestAuth({{"nickname", nickname}}, Callback());
  }
  void Succeed() override;
};

struct GoogleRegister : ServerRequest<GoogleRegister> {
  std::string otp;
  FIELDS_WITH(HttpHandler, otp)

  static void Request(const std::string& nickname, const std::string& token) {
    HttpAgent::NEW()->RequestAuth({{"nickname", nickname}, {"token", token}}, Callback());
  }
  void Succeed() override;
};

struct FacebookRegister : ServerRequest<FacebookRegister> {
  std::string otp;
  FIELDS_WITH(HttpHandler, otp)

  static void Request(const std::string& nickname, const std::string& access_token) {
    HttpAgent::NEW()->RequestAuth({{"nickname", nickname}, {"access_token", access_token}}, Callback());
  }
  void Succeed() override;
};

// Its reply is handled as a TestLogin.
struct Login {
  struct BinParameters {
    std::string otp, machine_id;
    FIELDS(otp, machine_id)
  };
  static void Request(const std::string& otp);
};

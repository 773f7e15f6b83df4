// The road to a login. An account proves itself, or a new one is registered; either gives a one-time password, with
// which `Login` fetches the player's whole state.
#pragma once

#include <functional>
#include <string>

#include "net/encrypted.h"
#include "net/server_request.h"

// Hears the error code. These requests show nothing themselves.
using LoginFailCallback = std::function<void(const std::string& code)>;

// Whether this device has a guest's account. Without one the reply is Error::NotFound.
struct CheckAccount : ServerRequest<CheckAccount> {
  std::string platform;
  std::string id;  // from now on the guest's
  FIELDS_WITH(HttpHandler, platform, id)

  static void Request(const Callback& callback) { HttpAgent::NEW()->RequestAuth({}, callback); }
  void Failed() override;
};

// What the three kinds of account have in common when they log in.
struct AccountLogin : HttpHandler {
  std::string bin;
  FIELDS_WITH(HttpHandler, bin)
  using BinResult = EncryptedMap;  // "otp"

  void Failed() override;

  static inline LoginFailCallback failCallback;  // of the latest login, called once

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
  std::string id;  // the new guest's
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

// Its reply is a TestLogin, whose handlers do the rest.
struct Login {
  struct BinParameters {
    std::string otp, machine_id;
    FIELDS(otp, machine_id)
  };
  static void Request(const std::string& otp);
};

/*
 * Connects each kind of account to the game's server. For Google and Facebook, a sign-in comes
 * first: its result arrives through the service's event, and the token goes through hashFor before
 * a request carries it. Logins report refusals through the caller's callback, while linking
 * reports a taken account through changeFailCallback. The callbacks capture all they need, so none
 * of them depends on a handler that still exists.
 */
#include "login/login_handlers.h"

#include "core/base/setting_manager.h"
#include "login/account_requests.h"
#include "login/sign_in_requests.h"
#include "login/test_login.h"
#include "net/credentials.h"
#include "rules/errors.h"
#include "services/facebook_manager.h"
#include "services/google_play_manager.h"

using namespace engine;

namespace {

using TokenAction = std::function<void(const std::string& token)>;

// Calls `call` with the next result of a sign-in, and removes an earlier listener that is still waiting. Each service's
// event has its own type, and so its own `listener`.
template <class... Result>
void listenOnce(Event<Result...>& event, typename Event<Result...>::Call call) {
  static int listener = 0;
  event.remove(listener);
  listener = event.add([&event, call = std::move(call)](Result... result) {
    // Must come before the call. If `call` starts another sign-in, that one stores its id in the
    // same `listener`, and removing it afterwards would delete the new listener.
    event.remove(listener);
    call(result...);
  });
}

void withGamesToken(bool silent, TokenAction action) {
  listenOnce(GooglePlayManager::LoginCallBack, [action = std::move(action)](const std::string& token) {
    // An empty token means that the sign-in failed. The service is then logged out before the
    // warning, and `action` isn't called.
    if (!token.empty()) return action(Credentials().hashFor(token));
    GooglePlayManager::Instance()->LogOut();
    WarnOfFailedSignIn();
  });
  // Comes after listening, so that a result delivered at once isn't missed.
  GooglePlayManager::Instance()->Login(silent);
}

void withSocialToken(TokenAction action) {
  listenOnce(FacebookManager::UILogInCallback, [action = std::move(action)](bool loggedIn, const std::string& token) {
    if (loggedIn)
      action(Credentials().hashFor(token));
    else
      WarnOfFailedSignIn();
  });
  FacebookManager::Instance()->init();
}

template <class Handler, class Link>
void link(const std::string& token) {
  // The token is copied into the callback because changeFailCallback passes it on, so that a move
  // to the other game can use the same sign-in.
  Link::Request(token, [token](const Link& reply) {
    // Nothing is left to do, as the link's own Succeed stores the id and restarts the game.
    if (reply.IsSucceed()) return;
    if (reply.E == codeOf(Error::AccountTaken))
      Handler::changeFailCallback(reply.D.value_or(""), token);
    else
      Handler().logout();
  });
}

}  // namespace

std::unique_ptr<ILoginHandler> ILoginHandler::For(LogInHandler::LOGIN_TYPE type) {
  switch (type) {
    case LogInHandler::GOOGLE: return std::make_unique<GoogleLoginHandler>();
    case LogInHandler::FACEBOOK: return std::make_unique<FacebookLoginHandler>();
    default: return std::make_unique<GuestLoginHandler>();
  }
}

// ---- Guests

void GuestLoginHandler::login(const std::string&, const FailCallback& failCallback, bool) {
  GuestLogin::Request(Credentials().guestId(), failCallback);
}

void GuestLoginHandler::Register(const std::string& nickname) { GuestRegister::Request(nickname); }

// Ignores `failCallback`, as the login screen gets the outcome through the callbacks that it has
// set on TestLogin.
void TestLoginHandler::login(const std::string& id, const FailCallback&, bool) { TestLogin::Request(id); }

// ---- Games service

void GoogleLoginHandler::login(const std::string&, const FailCallback& failCallback, bool IsAskLoginUI) {
  const auto failed = [failCallback](const std::string& code) {
    // A failed sign-in is reported here and doesn't reach the caller. Other codes do, if a
    // callback was given.
    if (code == codeOf(Error::SignInFailed))
      WarnOfFailedSignIn();
    else if (failCallback)
      failCallback(code);
  };
  withGamesToken(!IsAskLoginUI, [failed](const std::string& token) { GoogleLogin::Request(token, failed); });
}

void GoogleLoginHandler::logout() { GooglePlayManager::Instance()->LogOut(); }

void GoogleLoginHandler::Register(const std::string& nickname) {
  // The handler keeps no token from the login, so it asks the service for it again.
  GoogleRegister::Request(nickname, Credentials().hashFor(GooglePlayManager::Instance()->GetToken()));
}

// Passes false for `silent`, so the service may show its login screen.
void GoogleLoginHandler::changeAccount() { withGamesToken(false, link<GoogleLoginHandler, GuestToGoogle>); }

// ---- Social network

void FacebookLoginHandler::login(const std::string&, const FailCallback& failCallback, bool) {
  withSocialToken([failCallback](const std::string& token) { FacebookLogin::Request(token, failCallback); });
}

void FacebookLoginHandler::logout() { FacebookManager::Instance()->LogOut(); }

void FacebookLoginHandler::Register(const std::string& nickname) {
  FacebookRegister::Request(nickname, Credentials().hashFor(FacebookManager::Instance()->getToken()));
}

// The login to the social network stores its id, which the next start would use instead of the guest's. Restores the
// old id until the server has linked the accounts.
void FacebookLoginHandler::changeAccount() {
  // `before` is read while the capture is built, before init starts the login that overwrites the
  // id.
  withSocialToken([before = SettingManager::Instance()->settingData.facebookId](const std::string& token) {
    SettingManager::Instance()->settingData.facebookId = before;
    link<FacebookLoginHandler, GuestToFacebook>(token);
  });
}

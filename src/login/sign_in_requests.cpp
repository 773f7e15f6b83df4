#include "login/sign_in_requests.h"

#include "core/base/setting_manager.h"
#include "engine/app/app.h"
#include "login/log_in_handler.h"
#include "login/test_login.h"
#include "net/credentials.h"
#include "net/req_key.h"
#include "rules/errors.h"
#include "services/facebook_manager.h"
#include "services/google_play_manager.h"

using namespace engine;

namespace {

SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }

template <class T>
void requestLogin(const std::string& secret, const LoginFailCallback& failed) {
  AccountLogin::failCallback = failed;
  HttpAgent::NEW()->RequestAuth<T>({{"bin", ReqKey::Encrypt(typename T::BinParameters{secret})}}, {});
}

// Clears the social network's id, which an abandoned sign-in may have left. The next start would prefer it to that of
// the games service or a guest.
void forgetSocialId() { settings().facebookId = settings().token = settings().ExpirationTime = ""; }

// These three functions set which account the next start uses, and log in. The settings are saved after the login.
void logInAsGuest(const std::string& otp) {
  forgetSocialId();
  settings().googleId.clear();
  Login::Request(otp);
}

void logInToGames(const std::string& otp) {
  forgetSocialId();
  settings().googleId = GooglePlayManager::Instance()->GetUserId();
  Login::Request(otp);
}

void logInToSocial(const std::string& otp) {
  // With a token from the settings there is no id, but the settings already contain it.
  if (const std::string id = FacebookManager::Instance()->GetUserId(); !id.empty()) settings().facebookId = id;
  Login::Request(otp);
}

}  // namespace

void CheckAccount::Failed() {
  if (E != codeOf(Error::NotFound)) WarnOfError(*this, quit);
}

std::string AccountLogin::otp() const {
  const std::optional<BinResult> result = Decrypt<BinResult>(bin, ReqKey::AuthKey);
  if (!result || (*result)["otp"].empty()) throw UnreadableReply("no one-time password");
  return (*result)["otp"];
}

void AccountLogin::Failed() {
  if (const LoginFailCallback failed = std::exchange(failCallback, nullptr)) failed(*E);
}

void GuestLogin::Request(const std::string& id, const LoginFailCallback& failed) {
  requestLogin<GuestLogin>(id, failed);
}
void GuestLogin::Succeed() { logInAsGuest(otp()); }

void GoogleLogin::Request(const std::string& token, const LoginFailCallback& failed) {
  requestLogin<GoogleLogin>(token, failed);
}
void GoogleLogin::Succeed() { logInToGames(otp()); }

void FacebookLogin::Request(const std::string& access_token, const LoginFailCallback& failed) {
  requestLogin<FacebookLogin>(access_token, failed);
}
void FacebookLogin::Succeed() { logInToSocial(otp()); }

void GuestRegister::Succeed() {
  if (id.empty()) throw UnreadableReply("no guest id");
  Credentials().setGuestId(id);
  SettingManager::Instance()->SaveSetting();
  logInAsGuest(otp);
}

void GoogleRegister::Succeed() { logInToGames(otp); }
void FacebookRegister::Succeed() { logInToSocial(otp); }

void Login::Request(const std::string& otp) {
  LogInHandler::otp = otp;
  const Credentials credentials;
  HttpAgent::NEW()->Login({{"bin", ReqKey::Encrypt(BinParameters{otp, credentials.device()})},
                           {"fcm_id", credentials.hashFor(settings().pushRegistrationId)},
                           {"lang", int(SettingManager::Instance()->getLocal())}});
}

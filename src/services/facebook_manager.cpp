#include "services/facebook_manager.h"

#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "engine/base/format.h"
#include "engine/data/json.h"
#include "engine/device/services.h"

using namespace engine;

REGISTER(FacebookManager)

namespace {

SocialLogin& network() { return *services().social; }
SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }

}  // namespace

// Uses a known token without checking it, as the game server refuses a login if no account has the token.
void FacebookManager::LogIn() {
  if (network().token()) return doLogin();
  if (!settings().token.empty()) return doLoginCache();
  network().logIn(whileAlive(&FacebookManager::LoginCallback));
}

void FacebookManager::LoginCallback(const std::string& failure) {
  if (network().token())
    doLogin();
  else
    UILogInCallback(false, failure);
}

void FacebookManager::doLogin() {
  const SocialLogin::Token token = *network().token();
  settings().facebookId = token.userId;
  settings().ExpirationTime = toText(token.expiry, "u");
  UILogInCallback(true, token.text);
  getProfile();
}

void FacebookManager::doLoginCache() {
  UILogInCallback(true, settings().token);
  getProfile();
}

void FacebookManager::LogOut() {
  if (network().token()) network().logOut();
}

std::string FacebookManager::getToken() const { return network().token() ? network().token()->text : settings().token; }
std::string FacebookManager::GetUserId() const { return network().token() ? network().token()->userId : ""; }

void FacebookManager::getProfile() {
  network().get("me?fields=id,name,email", whileAlive([this](std::optional<std::string> result) {
                  if (result) getProfileAPICallback(*result);
                }));
}

void FacebookManager::getProfileAPICallback(const std::string& result) {
  if (Profile read; !fromJson(result, read)) {
    profile = read;
    SettingManager::Instance()->SaveSetting();
  }
  OnLoggedIn();
}

void FacebookManager::OnLoggedIn() {
  network().get("/me/apprequests", [](std::optional<std::string>) {});
}

void FacebookManager::GetFriend(std::function<void(const std::string&)> callback) const {
  network().get("/me/friends", [callback = std::move(callback)](std::optional<std::string> result) {
    if (result) callback(*result);
  });
}

void FacebookManager::onChallengeClicked() const {
  network().invite({.title = deployment().invitationTitle,
                    .message = "Invite",
                    .friends = "app_non_users",
                    .data = deployment().invitationData});
}

void FacebookManager::CheckLogin() const { network().fetchAppLink(); }

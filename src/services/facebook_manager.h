// The social network: its login, and what it tells of the player.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/base/singleton.h"
#include "engine/base/event.h"

class FacebookManager : public Singleton<FacebookManager> {
  COMPONENT(FacebookManager, Singleton<FacebookManager>)

  struct Profile {
    std::string id, name, email;
    FIELDS(id, name, email)
  };
  std::optional<Profile> profile;  // none until it has been read

  // Hears whether the player is logged in, and the access token or what went wrong.
  static inline engine::Event<bool, const std::string&> UILogInCallback;

  void init() { LogIn(); }  // the network's own class has set itself up
  // With the network's token, else the one in the settings; only without both is the player asked.
  void LogIn();
  void LogOut();
  std::string getToken() const;
  std::string GetUserId() const;  // empty while logged out

  // The network's answer as it comes; nothing after a failure.
  void GetFriend(std::function<void(const std::string& friends)> callback) const;
  void onChallengeClicked() const;  // invites those friends who don't play yet
  void CheckLogin() const;          // looks up the link that has led the player here

 private:
  void LoginCallback(const std::string& failure);
  void doLogin();
  void doLoginCache();
  void getProfile();
  void getProfileAPICallback(const std::string& result);
  static void OnLoggedIn();
};

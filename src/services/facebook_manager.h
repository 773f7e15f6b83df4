// The social network: its login, and the player's profile and friends there.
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
  std::optional<Profile> profile;  // nullopt until it was loaded

  // Called with whether the player is logged in, and the access token or the error.
  static inline engine::Event<bool, const std::string&> UILogInCallback;

  void init() { LogIn(); }  // the network's own class initializes itself
  // Uses the network's token, or else that in the settings. Only if there is none, the network asks the player.
  void LogIn();
  void LogOut();
  std::string getToken() const;
  std::string GetUserId() const;  // empty if the player is logged out

  // Passes the network's reply to the callback, as text. After a failure the callback isn't called.
  void GetFriend(std::function<void(const std::string& friends)> callback) const;
  void onChallengeClicked() const;  // invites friends who don't play yet
  void CheckLogin() const;          // fetches the link through which the player came to the game

 private:
  void LoginCallback(const std::string& failure);
  void doLogin();
  void doLoginCache();
  void getProfile();
  void getProfileAPICallback(const std::string& result);
  static void OnLoggedIn();
};

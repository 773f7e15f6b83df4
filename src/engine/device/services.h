// Third-party services on phones. Each class is a stub that reports that its service isn't available. A real service,
// or a test's, derives from it and replaces it in `services()`. All answers arrive on the main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/date.h"

namespace engine {

// Accounts, leaderboards and achievements. `board` and `achievement` are the service's own identifiers.
class GamesService {
 public:
  virtual ~GamesService() = default;

  virtual bool isOffered() const { return false; }  // for this kind of device
  virtual bool isInstalled() const { return false; }
  virtual bool isSignedIn() const { return false; }
  virtual std::string idToken() const { return ""; }  // empty while signed out
  virtual std::string userId() const { return ""; }
  // `silent` asks the player nothing.
  virtual void signIn(bool silent, std::function<void(bool done, const std::string& message)> answer);
  virtual void signOut() {}

  virtual void reportScore(const std::string& board, std::int64_t score);
  virtual void loadScore(const std::string& board, std::function<void(std::optional<std::int64_t> score)> answer);
  virtual void showBoard(const std::string& board);

  virtual std::optional<bool> isUnlocked(const std::string& achievement) const;  // nullopt: no such achievement
  virtual void unlock(const std::string& achievement);
  virtual void showAchievements() {}
};

class SocialLogin {
 public:
  struct Token {
    std::string text, userId;
    Date expiry;
  };
  struct Invitation {
    std::string title, message;
    std::string friends;  // which friends, in the social network's terms: "app_non_users"
    std::string data;     // returned when a friend follows the invitation
  };

  virtual ~SocialLogin() = default;

  virtual bool isOffered() const { return false; }                             // for this kind of device
  virtual std::optional<Token> token() const { return std::nullopt; }          // nullopt while logged out
  virtual void logIn(std::function<void(const std::string& failure)> answer);  // on success `token` has a value
  virtual void logOut() {}
  // Reads data of the player from the social network, such as the profile or the friends; nullopt if that failed.
  virtual void get(const std::string& path, std::function<void(std::optional<std::string> json)> answer);
  virtual void invite(const Invitation& invitation);
  virtual void fetchAppLink() {}  // fetches the link that has led the player to the game
};

class Analytics {
 public:
  struct Parameter {
    std::string name, value;
  };

  virtual ~Analytics() = default;

  virtual bool isOffered() const { return false; }  // for this kind of device
  virtual void start(std::function<void(bool available, const std::string& status)> answer);
  virtual void send(const std::string& event, const std::optional<Parameter>& parameter);
};

class PushMessages {
 public:
  struct Message {
    std::string title, body;
    std::map<std::string, std::string> data;
  };

  virtual ~PushMessages() = default;

  // The token identifies this device for sending messages to it; it may arrive more than once, or never.
  virtual void subscribe(std::function<void(const std::string& token)> named,
                         std::function<void(const Message& message)> received);
};

struct Services {
  std::unique_ptr<GamesService> games = std::make_unique<GamesService>();
  std::unique_ptr<SocialLogin> social = std::make_unique<SocialLogin>();
  std::unique_ptr<Analytics> analytics = std::make_unique<Analytics>();
  std::unique_ptr<PushMessages> push = std::make_unique<PushMessages>();
};
Services& services();

}  // namespace engine

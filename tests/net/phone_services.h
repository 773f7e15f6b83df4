// Stand-ins for the phone's services. Each answers at once and records how it was called.
#pragma once

#include <map>
#include <string>

#include "engine/device/services.h"

class PhoneServices {
 public:
  struct Games : engine::GamesService {
    std::string token = "games-token";
    bool signedIn = false, signsInSilently = true, playerAgrees = true;
    std::map<std::string, bool> achievements;  // by id: whether it is unlocked
    std::string calls;

    bool isOffered() const override { return true; }
    bool isInstalled() const override { return true; }
    bool isSignedIn() const override { return signedIn; }
    std::string idToken() const override { return signedIn ? token : ""; }
    std::string userId() const override { return signedIn ? "games-user" : ""; }
    void signIn(bool silent, std::function<void(bool, const std::string&)> answer) override {
      calls += silent ? "silent " : "asked ";
      signedIn = silent ? signsInSilently : playerAgrees;
      answer(signedIn, "");
    }
    void signOut() override { signedIn = false; }
    void reportScore(const std::string& board, std::int64_t score) override {
      calls += board + "=" + std::to_string(score) + " ";
    }
    void loadScore(const std::string& board, std::function<void(std::optional<std::int64_t>)> answer) override {
      answer(std::int64_t(board.size()));
    }
    void showBoard(const std::string& board) override { calls += board + "? "; }
    std::optional<bool> isUnlocked(const std::string& id) const override {
      return achievements.contains(id) ? std::optional(achievements.at(id)) : std::nullopt;
    }
    void unlock(const std::string& id) override { calls += id + " "; }
  };

  struct Social : engine::SocialLogin {
    bool loggedIn = false;
    int dialogs = 0, appLinks = 0;
    std::string invited;

    bool isOffered() const override { return true; }
    std::optional<Token> token() const override {
      if (!loggedIn) return std::nullopt;
      return Token{"social-token", "social-user", engine::Date(2030, 3, 1, 12)};
    }
    void logIn(std::function<void(const std::string&)> answer) override {
      ++dialogs;
      loggedIn = true;
      answer("");
    }
    void logOut() override { loggedIn = false; }
    void get(const std::string&, std::function<void(std::optional<std::string>)> answer) override {
      answer(R"({"id": "social-user", "name": "R. Reader"})");
    }
    void invite(const Invitation& invitation) override {
      invited = invitation.title + ": " + invitation.message + " " + invitation.friends;
    }
    void fetchAppLink() override { ++appLinks; }
  };

  struct Statistics : engine::Analytics {
    std::vector<std::string> events;

    void start(std::function<void(bool, const std::string&)> answer) override { answer(true, ""); }
    void send(const std::string& event, const std::optional<Parameter>& parameter) override {
      events.push_back(event + (parameter ? " " + parameter->name + "=" + parameter->value : ""));
    }
  };

  struct Push : engine::PushMessages {
    std::function<void(const std::string&)> name;
    std::function<void(const Message&)> deliver;

    void subscribe(std::function<void(const std::string&)> named,
                   std::function<void(const Message&)> received) override {
      name = std::move(named);
      deliver = std::move(received);
    }
  };

  ~PhoneServices() { engine::services() = {}; }

  Games& games = install<Games>(engine::services().games);
  Social& social = install<Social>(engine::services().social);
  Statistics& statistics = install<Statistics>(engine::services().analytics);
  Push& push = install<Push>(engine::services().push);

 private:
  template <class Service, class Base>
  static Service& install(std::unique_ptr<Base>& place) {
    place = std::make_unique<Service>();
    return static_cast<Service&>(*place);
  }
};

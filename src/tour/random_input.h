// Random input for stress tests: presses, holds, drags, types and uses the back key. It prefers controls that it has
// seldom used and those that its last step has revealed. Now and then it returns to the lobby. It never logs out, and
// never confirms the question whether to quit.
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/device/input.h"
#include "server/dice.h"
#include "tour/tour_driver.h"

class UnreliableNetwork;

class RandomInput {
 public:
  // A warning, an error, an exception, a missing text, a screen without a way out, or a difference between the client's
  // copy of the account and the server's.
  struct Finding {
    int step = 0, times = 0;  // `step`: when it was found first
    std::string after;        // the last steps before that, one a line
  };

  // Never uses objects whose path contains one of the words in `keptOff`. Only one RandomInput may exist at a time.
  RandomInput(TourDriver& player, std::uint64_t seed, std::vector<std::string> keptOff = {});
  ~RandomInput();
  RandomInput(const RandomInput&) = delete;

  // Ends in the lobby; false if it ended early, on a screen without a way out. `network` is reliable while it looks for
  // the lobby. The account is compared with the server's only without `network`, which may have lost requests.
  bool play(int steps, UnreliableNetwork* network = nullptr);
  // Logs in again, from lobby to lobby. False if that fails.
  bool restart();

  int steps() const { return steps_; }
  const std::map<std::string, Finding>& findings() const { return findings_; }
  // How often each control was used, by its path without numbers.
  const std::map<std::string, int>& tried() const { return tried_; }
  const std::set<std::string>& boxes() const { return boxes_; }  // the texts of message boxes that were pressed
  std::string report() const;                                    // empty without findings

 private:
  struct Target {
    GameObject object;
    engine::Vec2 point;
    std::string kind;
  };

  void step();
  void playOn();
  bool findWayHome();
  void compareAccounts();
  bool isKeptOff(const GameObject& object) const;
  std::vector<Target> targets() const;
  double interestIn(const std::string& kind) const;
  std::optional<Target> choose();

  void use(const Target& target);
  void useAllOf(const std::string& kind);
  void touchAnywhere();
  void touch(engine::Vec2 from, engine::Vec2 by, float seconds);
  void type();
  void strike(std::initializer_list<engine::Key> keys);  // presses all keys at once
  void back();
  void pause();
  engine::Vec2 anyPoint();

  void note(const std::string& deed);
  void find(const std::string& what);

  TourDriver& player_;
  Dice dice_;
  std::vector<std::string> keptOff_;
  int steps_ = 0;
  bool seeksBattle_ = false;  // whether it prefers buttons that lead to battles, which it would seldom reach by chance
  std::set<std::string> inReach_;  // the kinds of controls that were available at the last choice
  std::deque<std::string> lastDeeds_;
  std::map<std::string, int> tried_;
  std::set<std::string> boxes_;
  std::map<std::string, Finding> findings_;
  const int listener_;
  void (*const previousHandler_)(std::string_view key);
};

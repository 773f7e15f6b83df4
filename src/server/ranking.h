// All players by a score, the best first; of equal ones the rivals come last. The others may stand where they were some
// seconds ago, the caller where he is now.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class GameServer;
struct Account;

class Ranking {
 public:
  using Score = std::function<std::optional<int>(const Account& player)>;  // none: isn't in it

  // `caller` stands in for his stored account, and outlives this.
  Ranking(const GameServer& game, const Account& caller, const std::string& name, const Score& scoreOf,
          std::chrono::seconds lasting = std::chrono::seconds(5));

  struct Row {
    int place = 0;  // equal for equal scores; 0: isn't in it
    int score = 0;
    const Account* player = nullptr;
  };
  std::vector<Row> top(std::size_t length) const;
  Row own() const;
  int placeOf(int score) const;  // the caller's, if he had that

  // The others whose scores are the nearest.
  std::vector<const Account*> nearest(int score, std::size_t count) const;

 private:
  struct Entry {
    int score, rival;  // its number, or 0 for a player
    std::string nickname;

    bool isBefore(const Entry& other) const {
      return std::tie(other.score, rival, nickname) < std::tie(score, other.rival, other.nickname);
    }
  };

  static std::vector<Entry> entriesOf(const GameServer& game, const Score& scoreOf);

  const GameServer& game_;
  const Account& caller_;
  const std::optional<int> ownScore_;
  const std::shared_ptr<const std::vector<Entry>> entries_;
};

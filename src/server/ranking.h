// Ranks all players by a score, the best first; rivals come after players with the same score. The scores of other
// players can be as old as `lasting`; the caller's is current.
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
  using Score = std::function<std::optional<int>(const Account& player)>;  // nullopt: not ranked

  // `caller` is used in place of its stored account, and must outlive this object.
  Ranking(const GameServer& game, const Account& caller, const std::string& name, const Score& scoreOf,
          std::chrono::seconds lasting = std::chrono::seconds(5));

  struct Row {
    int place = 0;  // the same for equal scores; 0: not ranked
    int score = 0;
    const Account* player = nullptr;
  };
  std::vector<Row> top(std::size_t length) const;
  Row own() const;
  int placeOf(int score) const;  // the place that the caller would have with this score

  // Returns the other players whose scores are nearest to this one.
  std::vector<const Account*> nearest(int score, std::size_t count) const;

 private:
  struct Entry {
    int score, rival;  // the rival's number; 0 for a player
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

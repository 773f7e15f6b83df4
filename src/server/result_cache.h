// A cache for what is computed from all accounts, such as rankings.
#pragma once

#include <any>
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <string>

class GameServer;

class ResultCache {
 public:
  // With fewer accounts nothing is cached, so that players see each change at once.
  std::size_t manyAccounts = 1000;

  // Returns the cached value of that name. Calls `make` if there is none, or if it is older than `lasting`.
  template <class Value>
  std::shared_ptr<const Value> get(const GameServer& game, const std::string& name, std::chrono::seconds lasting,
                                   const std::function<Value()>& make) {
    if (const std::any* const kept = find(game, name, lasting))
      return std::any_cast<std::shared_ptr<const Value>>(*kept);
    const auto made = std::make_shared<const Value>(make());
    keep(game, name, made);
    return made;
  }
  void forget(const GameServer& game);

 private:
  struct Entry {
    double since;  // time on the server's stopwatch
    std::any value;
  };

  const std::any* find(const GameServer& game, const std::string& name, std::chrono::seconds lasting) const;
  void keep(const GameServer& game, const std::string& name, std::any value);

  std::map<std::string, Entry> entries_;
};

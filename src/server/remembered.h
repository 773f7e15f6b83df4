// What the server gathers from all accounts, so that not each question has to walk over them again.
#pragma once

#include <any>
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <string>

class GameServer;

class Remembered {
 public:
  // With fewer accounts nothing is cached, so that players see each change at once.
  std::size_t manyAccounts = 1000;

  // `make` is called when there is nothing of that name yet, or when it is older than it may get.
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
    double since;  // on the server's stopwatch
    std::any value;
  };

  const std::any* find(const GameServer& game, const std::string& name, std::chrono::seconds lasting) const;
  void keep(const GameServer& game, const std::string& name, std::any value);

  std::map<std::string, Entry> entries_;
};

// What the server needs to know of a battle, read from the client's battle log. The log is trusted: the server doesn't
// simulate battles.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/foes.h"

struct GameTables;

struct BattleReport {
  // The player's heroes by their name in the battle log: whether they still stand.
  using Heroes = std::map<std::string, bool>;

  // Returns nullopt if a line can't be read. `heroes` are those from a defence's earlier rounds, because the logs of
  // later rounds don't list them again.
  static std::optional<BattleReport> read(std::string_view log, const GameTables& tables, const Heroes& heroes = {});
  // Unpacks a log as the client sends it. Returns nullopt if it is damaged or longer than `longest`.
  static std::optional<std::string> unpack(std::string_view packed, std::size_t longest);

  // Outcome in the command that ends the battle (commands::Ending); nullopt if the log has none. In arenas 1 is a
  // victory. On maps of world stages only victories have the command, always with 0.
  std::optional<int> ending;
  Heroes heroes;
  int kills = 0, deaths = 0;
  int supplyBoxes = 0;
  int skills = 0;        // active skills that the heroes have used
  int roundsClosed = 0;  // rounds of a defence after which a card was chosen
  int seconds = 0;
  // The enemies, by unit id: how many have fallen, and the damage to them.
  std::map<int, int> fallen;
  std::map<int, std::int64_t> damage, wounds;  // `wounds` is the damage less what was healed

  int survivors() const;
  bool beats(const Foes& foes) const;
  // Returns what is left of a boss and its parts. What hasn't fallen keeps at least one hit point.
  std::vector<int> hitPointsLeft(const std::vector<int>& units, std::vector<int> hitPoints, bool won) const;
  std::int64_t damageTo(int unit) const;
  std::int64_t woundsOf(int unit) const;
  std::int64_t damageInAll() const;
  int score(int difficulty) const;
};

// What the server reads in a battle log. It takes the client's word for each line, and plays nothing again.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "server/foes.h"

struct GameTables;

struct BattleReport {
  using Heroes = std::map<std::string, bool>;  // the player's, by their name in the battle log: whether they stand

  // Returns nullopt if a line can't be read. `heroes` are those of a defence's earlier rounds, which a later one
  // doesn't introduce again.
  static std::optional<BattleReport> read(std::string_view log, const GameTables& tables, const Heroes& heroes = {});
  // Unpacks a log as the client sends it. Returns nullopt if it is damaged or longer.
  static std::optional<std::string> unpack(std::string_view packed, std::size_t longest);

  std::optional<int> ending;  // of the closing scene, when there is one: 1 won, 0 lost. The world's is always 0, won
  Heroes heroes;
  int kills = 0, deaths = 0;
  int supplyBoxes = 0;
  int skills = 0;        // that the heroes have used
  int roundsClosed = 0;  // of a defence: those after which a card was chosen
  int seconds = 0;
  // Of the enemies, by their row in the table.
  std::map<int, int> fallen;
  std::map<int, std::int64_t> damage, wounds;  // the latter without what has healed since

  int survivors() const;
  bool beats(const Foes& foes) const;
  // Of a boss and its parts. What didn't fall keeps at least a point.
  std::vector<int> hitPointsLeft(const std::vector<int>& units, std::vector<int> hitPoints, bool won) const;
  std::int64_t damageTo(int unit) const;
  std::int64_t woundsOf(int unit) const;
  std::int64_t damageInAll() const;
  int score(int difficulty) const;
};

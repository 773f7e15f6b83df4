// What the server reads in a battle log. It takes the client's word for each line, and plays nothing again.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Foes;
struct GameTables;
struct RunningBattle;

struct BattleReport {
  using Heroes = std::map<std::string, bool>;  // the player's, by their name in the battle log: whether they stand

  // None when a line can't be read. A later round of the defence doesn't introduce the heroes again: the battle knows
  // them.
  static std::optional<BattleReport> read(std::string_view log, const GameTables& tables, const RunningBattle& battle);
  // As it travels. None for one that would be longer.
  static std::optional<std::string> unpack(std::string_view packed, std::size_t longest);

  std::optional<int> ending;  // of the closing scene, when there is one: 1 won, 0 lost. The world's is always 0, won
  Heroes heroes;
  std::vector<int> party;  // their rows in the table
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
  int score(int difficulty, const Foes& foes) const;  // whoever heals is worth no more than three times as much
};

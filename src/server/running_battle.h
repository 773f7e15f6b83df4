// A battle that was started and isn't reported yet, and who has to fall in it.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "rules/lineups.h"

class StageUnitScript;

// Who has to fall before a battle is won.
struct Foes {
  std::map<int, int> units;    // how many, by their row in the table
  std::int64_t hitPoints = 0;  // of all of them
  std::map<int, int> parts;    // of a boss: how much it loses by itself as each of them falls
  FIELDS(units, hitPoints, parts)

  void add(const StageUnitScript& unit, int rank);
  int count() const;
};

struct RunningBattle {
  lineup::Kind kind = lineup::WORLD;
  int stage = 0;     // of the world map
  int progress = 0;  // the part of that stage, or the round of the defence
  int price = 0;     // that was paid
  std::string opponent = {};
  std::map<std::string, bool> heroes = {};  // as the earlier rounds of a defence left them; see BattleReport
  std::vector<int> party = {};              // their rows, since the first round
  int secondsBefore = 0;                    // that those rounds took
  int score = 0;                            // of the best of them
  Foes foes = {};                           // none: the server doesn't know them
  FIELDS(kind, stage, progress, price, opponent, heroes, party, (secondsBefore, "seconds"), score, foes)
};

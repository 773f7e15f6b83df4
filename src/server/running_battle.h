// A battle that was started and isn't reported yet.
#pragma once

#include <map>
#include <string>

#include "engine/base/fields.h"
#include "rules/lineups.h"

struct RunningBattle {
  lineup::Kind kind = lineup::WORLD;
  int stage = 0;     // id of the stage on the world map
  int progress = 0;  // the stage's StageInfo::stage_now at the start, or the round of the defence
  int price = 0;     // gold that was paid
  std::string opponent = {};
  std::map<std::string, bool> heroes = {};  // state after a defence's earlier rounds; see BattleReport
  int score = 0;                            // best score of those rounds
  FIELDS(kind, stage, progress, price, opponent, heroes, score)
};

// The chain attacks of all line-ups. Each is a text of three hero ids, "4,5,0", with 0 for an empty place.
#pragma once

#include <array>
#include <string>

#include "data/player/lineup_manager.h"
#include "rules/levels.h"

struct ChainAttack {
  static constexpr int leastRank = level::chainAttack;

  std::string WORLD_, LEAGUE_, SUMMON_, DEFENCE_, FRIENDLY_, CONQUEST_, COMPETITION_, PLUG_;
  FIELDS(WORLD_, LEAGUE_, SUMMON_, DEFENCE_, FRIENDLY_, CONQUEST_, COMPETITION_, PLUG_)

  std::string& of(LineupManager::KIND kind) {
    return *std::array{&FRIENDLY_, &WORLD_, &LEAGUE_, &DEFENCE_, &SUMMON_, &CONQUEST_, &COMPETITION_, &PLUG_}.at(kind);
  }
};

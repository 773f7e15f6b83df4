// What each mode can drop that is worth telling, and how likely each thing is.
#pragma once

#include <string>
#include <vector>

class StageDataScript;

struct DropRow {
  enum DROP_TYPE { MOD = 0, ITEM = 1, SPRAY = 2, RANK_ITEM = 3, HERO = 4, SKIN = 5, LEGEND_SKIN = 6 };
  DROP_TYPE type = MOD;
  int id = 0;             // of the mod, item or spray
  float dropRate = 0;     // 0: not yet, and the player isn't told when
  std::string name = {};  // of the other types

  std::string chanceText() const;
};
using DropRows = std::vector<DropRow>;

DropRows worldDrops(const StageDataScript& stage, int challenge);  // 0 for the stage itself
DropRows leagueDrops();
DropRows summonDrops(int boss, int rank);
DropRows defenceDrops(int startRound);
// Of these, only what the player doesn't own yet is drawn.
struct MissingPrizes {
  bool hero = true, skin = true, legendarySkin = true;
};
DropRows superBallDrops(const MissingPrizes& missing);

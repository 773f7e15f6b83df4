// Lists the valuable things that each mode can drop, with their chances.
#pragma once

#include <string>
#include <vector>

class StageDataScript;

struct DropRow {
  enum DROP_TYPE { MOD = 0, ITEM = 1, SPRAY = 2, RANK_ITEM = 3, HERO = 4, SKIN = 5, LEGEND_SKIN = 6 };
  DROP_TYPE type = MOD;
  int id = 0;             // id of the mod, item or spray
  float dropRate = 0;     // 0: not possible yet; the chance is shown as "?"
  std::string name = {};  // for the other types

  std::string chanceText() const;
};
using DropRows = std::vector<DropRow>;

DropRows worldDrops(const StageDataScript& stage, int challenge);  // challenge 0: the stage itself
DropRows leagueDrops();
DropRows summonDrops(int boss, int rank);
DropRows defenceDrops(int startRound);
// Whether the player still lacks a hero, a normal skin or a legendary one. Super balls contain no hero
// or skin that the player owns.
struct MissingPrizes {
  bool hero = true, skin = true, legendarySkin = true;
};
DropRows superBallDrops(const MissingPrizes& missing);

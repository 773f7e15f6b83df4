// What each step of a hero's rank and tech costs. The first row is the step from level 0 to 1, and so on.
#pragma once

#include "core/tables/table.h"

class HeroUpgradeScript : public Table<HeroUpgradeScript> {
 public:
  int Gold = 0;  // for a step of the rank
  int Chip = 0;  // for a step of the tech

  // From a level up to another. Steps that aren't in the table cost more than anybody has.
  static int GOODS_FOR_RANK(int rank, int newRank);
  static int GOODS_FOR_TECH(int tech, int newTech);

  void read(Cells& row);
};

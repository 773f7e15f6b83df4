// Table of the prices for each step of a hero's rank and tech. The first row is the step from level 0 to 1.
#pragma once

#include "core/tables/table.h"

class HeroUpgradeScript : public Table<HeroUpgradeScript> {
 public:
  int Gold = 0;  // for a step of the rank
  int Chip = 0;  // for a step of the tech

  // Price from one level to another. INT_MAX if the table lacks a step.
  static int GOODS_FOR_RANK(int rank, int newRank);
  static int GOODS_FOR_TECH(int tech, int newTech);

  void read(Cells& row);
};

// How much experience each level of a friendship on the war island takes.
#pragma once

#include <map>

#include "core/tables/table.h"

class FellowshipScript : public Table<FellowshipScript> {
 public:
  static constexpr int LEVEL_MAX = 100;

  int level = 0;
  int exp = 0;  // from the level before

  static inline std::map<int, int> LevelExpSum;  // from the beginning up to that level

  // Percent of the present level; 100 and more once it is full.
  static int GetExpRatio(int level, int exp);

  void read(Cells& row);
  static void rowsRead();
};

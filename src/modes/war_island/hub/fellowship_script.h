// Table of the experience for each level of a friendship on the war island.
#pragma once

#include <map>

#include "core/tables/table.h"

class FellowshipScript : public Table<FellowshipScript> {
 public:
  static constexpr int LEVEL_MAX = 100;

  int level = 0;
  int exp = 0;  // from the previous level to this one

  static inline std::map<int, int> LevelExpSum;  // total from level 0; key: level

  // Returns the progress within the present level in percent; 100 or more if it is full.
  static int GetExpRatio(int level, int exp);

  void read(Cells& row);
  static void rowsRead();
};

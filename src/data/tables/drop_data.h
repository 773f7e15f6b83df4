// Where an item, a mod or a spray can be had. The three tables share the columns for it.
#pragma once

#include <string>
#include <vector>

#include "core/tables/cells.h"

class DropData {
 public:
  static constexpr int TOTAL = 9999;  // as a stage, a ball, a round or a boss: all of them

  int Ball = 0;                         // the kind of ball it comes out of; 0: none
  std::vector<int> StageID{0};          // of the world map; 0: none
  int Challenge = 0;                    // the only one in which all stages have it; 0: any
  int League = 0;                       // not 0: it is won there
  int Defence = 0;                      // from this round on; 0: never
  int SummonID = 0;                     // the boss that has it; 0: none
  std::vector<std::string> SummonRank;  // from E to S
  int ConquestID = 0;
  std::vector<std::string> ConquestRank;
  int Research = 0;  // not 0: some goal leads to it

  // Seven columns.
  void read(Cells& row);

  // "How to get it", and a line for each way.
  std::string GetObtainPath(bool horizontal) const;
  bool IsDropStage(int stage_id) const;

 private:
  void check() const;
  int placeCount() const;
};

inline bool dropsInRound(const DropData& drop, int round) {
  return drop.Defence == DropData::TOTAL || (drop.Defence > 0 && drop.Defence <= round);
}
inline bool isInSuperBall(const DropData& drop) { return drop.Ball == 2 || drop.Ball == DropData::TOTAL; }

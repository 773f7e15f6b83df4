// Where an item, mod or spray can be obtained. The tables of all three have the same columns for this.
#pragma once

#include <string>
#include <vector>

#include "core/tables/cells.h"

class DropData {
 public:
  static constexpr int TOTAL = 9999;  // stands for all stages, balls, rounds or bosses

  int Ball = 0;                         // kind of ball that can contain it; 0: none
  std::vector<int> StageID{0};          // stages of the world map that drop it; 0: none
  int League = 0;                       // if not 0, it can be won in the league
  int Defence = 0;                      // first round of the defence that drops it; 0: none
  int SummonID = 0;                     // boss that drops it; 0: none
  std::vector<std::string> SummonRank;  // ranks at which the boss drops it, E to S
  int ConquestID = 0;
  std::vector<std::string> ConquestRank;
  int Research = 0;  // if not 0, a research goal gives it

  // Reads seven columns.
  void read(Cells& row);

  // Returns a title and the list of all places except conquests, one per line unless `horizontal` is set.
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

// The daily missions: the number of battles or balls that is required, and the gold for it.
#pragma once

#include <string>

#include "core/tables/table.h"

struct Feats;
struct Progress;

class MissionScript : public Table<MissionScript> {
 public:
  enum KIND : int {
    TRADE = 0,  // balls that the player owns, to exchange for a super ball
    WORLD = 10,
    WORLD_WIN = 11,
    LEAGUE = 20,
    LEAGUE_WIN = 21,
    DEFENCE = 30,
    DEFENCE_ROUND = 31,
    SUMMON = 40,
    SUMMON_WIN = 41,
  };

  int ID = 0;
  KIND Kind = TRADE;
  int Goal = 0;
  int RewardGold = 0;

  bool IsTrade() const { return Kind == TRADE; }
  int GetPlace() const { return Kind / 10; }  // 0 trade, 1 world, 2 league, 3 defence, 4 summon
  std::string GetTitle() const;
  std::string GetDesc() const;
  Progress progress(const Feats& feats) const;  // `reached` is -1 for kinds that aren't counted

  void read(Cells& row);
};

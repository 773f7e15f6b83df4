// What the reports of all battles share.
#pragma once

#include "data/player/ranking_info.h"
#include "net/form.h"

struct BattleEnd {
  struct BinParameters {
    int value = 0;  // the packet counter
    FIELDS(value)
  };
  // The last battle log, which must be closed by now, and the packet counter; behind what the mode says first.
  static Form report(Form first = {});
};

// How many supply boxes were opened in the battle that is reported.
struct SupplyBoxes {
  int supplyOpenCount = 0;
  FIELDS()
  void SetSupplyOpenCount(std::string_view log);
};

// What every battle that pays tells.
struct BattleRewards {
  int user_exp = 0;  // all of it, not the gain
  int r_gold = 0, r_ball = 0, r_mod_id = 0;
  RankingInfo c_s_r;
  FIELDS(user_exp, r_gold, r_ball, r_mod_id, c_s_r)
};

// Fields that the battle modes' reports to the server, and its replies, have in common.
#pragma once

#include "data/player/ranking_info.h"
#include "net/form.h"

struct BattleEnd {
  struct BinParameters {
    int value = 0;  // the packet counter
    FIELDS(value)
  };
  // Adds the last battle log, which must be closed by now, and the packet counter to the mode's own fields in `first`.
  static Form report(Form first = {});
};

// The number of supply boxes that were opened in the reported battle.
struct SupplyBoxes {
  int supplyOpenCount = 0;
  FIELDS()
  void SetSupplyOpenCount(std::string_view log);
};

// Fields of the server's reply to every battle that pays.
struct BattleRewards {
  int user_exp = 0;  // the new total, not the gain
  int r_gold = 0, r_ball = 0, r_mod_id = 0;
  RankingInfo c_s_r;
  FIELDS(user_exp, r_gold, r_ball, r_mod_id, c_s_r)
};

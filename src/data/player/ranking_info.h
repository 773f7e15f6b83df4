// The players with the most points in a mode.
#pragma once

#include <string>
#include <vector>

#include "engine/base/fields.h"

struct TopRanking {
  std::string nickname;
  int s = 0;    // points
  int d_r = 0;  // the best round of the defence
  FIELDS(nickname, s, d_r)
};

struct RankingInfo {
  std::vector<TopRanking> t_l;
  int u_r = 0, u_s = 0;      // place and points of the battle that has just ended
  int u_t_r = 0, u_t_s = 0;  // place and points of the player's best battle
  FIELDS(t_l, u_r, u_s, u_t_r, u_t_s)
};

// Heroes in the form in which the server sends them.
#pragma once

#include <string>
#include <vector>

#include "engine/base/fields.h"

// A hero of the player or of an opponent.
struct HeroInfo {
  int id = 0;
  int skin = 0;
  int spray = 0;
  int r = 0;                                   // rank
  int t = 0;                                   // tech
  int s = 0;                                   // above 0: the second additional skill is chosen
  int i = 0;                                   // item
  int m0 = 0, m1 = 0, m2 = 0, m3 = 0, m4 = 0;  // mods
  FIELDS(id, skin, spray, r, t, s, i, m0, m1, m2, m3, m4)
};

// The heroes that are exploring, by slot.
struct HeroWorkInfo {
  std::vector<int> exploration_hero;  // 0: the slot is free
  std::vector<int> exploration_hour;
  std::vector<std::string> exploration_time;  // when the exploration ends, in Unix seconds
  FIELDS(exploration_hero, exploration_hour, exploration_time)
};

// The research goals. So far only what they may lead to.
#pragma once

class ResearchScript {
 public:
  enum KIND { MOD = 0, ITEM = 1, HERO = 2, SKIN = 3, BANNER = 4, ETC = 5 };
};

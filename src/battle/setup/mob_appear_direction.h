// How monsters enter the battle. So far only which ways there are.
#pragma once

class MobAppearDirection {
 public:
  enum DIRECTION_KIND { NONE = 0, MOVE = 1, FALL = 2, PARABOLIC = 3, FENCE = 4, VINE = 5, MOB_ITEM = 6 };
};

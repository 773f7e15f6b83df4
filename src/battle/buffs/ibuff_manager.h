// Gives a row of the buff table an object of the class that acts for its kind. The objects come from pools, and go back
// by their Delete.
#pragma once

#include "battle/buffs/ibuff.h"

class IBuffManager {
 public:
  // With the fields of its last use: InitBuff comes next.
  static BuffPtr InitIBuff(const BuffScript& script);
};

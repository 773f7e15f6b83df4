// Creates the buff object for a row of the buff table, of the class for its kind. The objects come from pools;
// IBuff::Delete returns them.
#pragma once

#include "battle/buffs/ibuff.h"

class IBuffManager {
 public:
  // The object still has the fields of its last use, so call InitBuff next.
  static BuffPtr InitIBuff(const BuffScript& script);
};

// The player's record card. So far there is none.
#pragma once

#include "lobby/not_yet.h"

class SmartGoggles {
 public:
  static void SHOW() { TellNotYetWritten(); }
};

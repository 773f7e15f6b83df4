// The rounds of the defence. So far only where a run begins.
#pragma once

#include "core/singleton.h"

class DefenceManager : public Singleton<DefenceManager> {
  COMPONENT(DefenceManager, Singleton<DefenceManager>)

  int startRound = 1;
  int envKind = 0;

  void SetStartRound(int round) { startRound = round; }
  // A run begins at most five rounds before the record.
  static int calculationStartRound(int record) { return std::max(1, record - record % 5 + 1); }
};

// The rounds of the defence. So far only where a run begins, and whom a card calls back.
#pragma once

#include "core/singleton.h"

class DefenceBuffScript;

class DefenceManager : public Singleton<DefenceManager> {
  COMPONENT(DefenceManager, Singleton<DefenceManager>)

  int startRound = 1;
  int envKind = 0;

  void SetStartRound(int round) { startRound = round; }
  // The hero that a card is for; none when it is for all.
  engine::Ref<engine::SceneObject> getBuffTarget(const DefenceBuffScript& card) const;
  // A run begins at most five rounds before the record.
  static int calculationStartRound(int record) { return std::max(1, record - record % 5 + 1); }
};

// Buffs on a unit's battle points and its bursts of attacks.
#pragma once

#include "battle/buffs/ibuff.h"

// Its skills cost Value points more. That stays until the costs are worked out again.
class BuffCount : public IBuff {
 public:
  void DoBegin() override;
};

// Its skills are ready.
class BuffCountMax : public IBuff {
 public:
  void DoBegin() override;
};

// Its battle points are gone.
class BuffCountReset : public IBuff {
 public:
  void DoBegin() override;
};

// Only a mark, for the skills to ask for: it shows nothing and never runs out.
class MarkingBuff : public IBuff {
 public:
  void DoBegin() override {}
  void DoProcess() override {}
  void DoEnd() override {}
};
class BuffGetCountEnemy : public MarkingBuff {};       // a point for each skill that an enemy begins
class BuffGetCountFirstEnemy : public MarkingBuff {};  // it comes into the battle with its skills ready

// With a chance of Value percent it strikes Value2 times in a row.
class BuffChanceNormalAtk : public IBuff {
 public:
  void DoBegin() override;
  void DoEnd() override;
};

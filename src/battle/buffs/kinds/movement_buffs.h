// Buffs that move units when they begin. Most are what a skill puts on its own caster.
#pragma once

#include "battle/buffs/ibuff.h"

// At its target, pushing aside whoever is in the way.
class BuffCharge : public IBuff {
 public:
  void DoBegin() override;
};

// At its target, harming nobody.
class BuffCharge2 : public IBuff {
 public:
  void DoBegin() override;
};

// At the enemy that is farthest away.
class BuffCharge3 : public IBuff {
 public:
  void DoBegin() override;
};

// Straight ahead, as far as Value.
class BuffCollision : public IBuff {
 public:
  void DoBegin() override;
};

// At its target, ramming those where it stops.
class BuffCollision2 : public IBuff {
 public:
  void DoBegin() override;
};

// To a free place up to Value away. When its time is up it leaves another buff behind.
class BuffTeleport : public IBuff {
 public:
  void DoBegin() override;
  void DoProcess() override;
};

// It changes places with the attacker.
class BuffPositionChange : public IBuff {
 public:
  void DoBegin() override;
};

// A hero leaves the field for the row's Timer.
class BuffHeroOut : public IBuff {
 public:
  void DoBegin() override;
};

// It drags all targets of its skill to itself.
class BuffPulling : public IBuff {
 public:
  void DoBegin() override;
};

// It drags the enemy that is farthest away to itself.
class BuffPulling2 : public IBuff {
 public:
  void DoBegin() override;
};

// Buffs that hinder a unit. The chances to cause and to withstand them, and silence, are plain buffs.
#pragma once

#include "battle/buffs/ibuff.h"

// Value is how far it falls, away from the attacker.
class BuffKnockDown : public IBuff {
 public:
  void DoBegin() override;
};

// Value is how far it slides.
class BuffKnockBack : public IBuff {
 public:
  void DoBegin() override;
};

// It stops where it stands. What it may still do, the unit reads from the kinds that it carries.
class HoldingBuff : public IBuff {
 public:
  void DoBegin() override;
};

class BuffStun : public HoldingBuff {};
class BuffSleep : public HoldingBuff {};  // until the first damage
class BuffDontMove : public HoldingBuff {};

// It runs from the attacker for the time that is left; after a fall this begins again.
class BuffFear : public IBuff {
 public:
  void DoBegin() override;
};

// It must attack the attacker.
class BuffProvoke : public IBuff {
 public:
  void DoBegin() override;
  void DoEnd() override;
};

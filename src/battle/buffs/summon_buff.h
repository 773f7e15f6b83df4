// Calls Value2 units of the id Value, which last as long as the buff, and the buff as long as one of them. Those that
// stand on the unit itself hold it fast.
#pragma once

#include "battle/buffs/ibuff.h"
#include "battle/units/units.h"
#include "core/base/game_object.h"

class BuffSummon : public IBuff {
 public:
  void DoBegin() override;
  void DoProcess() override;
  void DoEnd() override;

  bool has(const GameObject& summon) const;
  void lose(const GameObject& summon);  // it has died before its time

 private:
  bool isHolding() const { return Script->Position == Unit::BUFF_POSITION::TARGET; }
  void UpdateTimer() const;
  void removeSummon(const GameObject& summon) const;

  Units summons;  // one that vanishes without a word stays listed, with its hold
};

// Summons units with the id Value: Value2 of them, and more with BUFF_SUMMON_COUNT. They stay as long as the buff, and
// the buff ends with the last of them. Summons that stand on the buff's target hold it in place.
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
  void lose(const GameObject& summon);  // called when the summon dies before the buff ends

 private:
  bool isHolding() const { return Script->Position == Unit::BUFF_POSITION::TARGET; }
  void UpdateTimer() const;
  void removeSummon(const GameObject& summon) const;

  Units summons;  // a summon that was destroyed without a call of lose() stays listed, and still holds its target
};

// Part of a raid boss. It takes hits and dies like any unit, but can't be pushed or knocked down, and moves only with
// the boss.
#pragma once

#include "battle/units/stage_animation_handler.h"
#include "data/tables/summon_script.h"

class PartsAnimationHandler : public StageAnimationHandler {
  COMPONENT(PartsAnimationHandler, StageAnimationHandler)

  Actor core;
  int partsIndex = 0;
  SummonPartInfo partsInfo;
  bool isDontTargetPart = false;  // the special part: it can be hit only during the boss's special skill
  bool isDiePart = false;

  void playCheckDie(const Actor& killer) override;
  int damageToBoss() const;  // hit points that the boss loses when this part is destroyed
  void SetDeathDirection();  // applies the lasting results of the part's destruction, in this battle or an earlier one

  void SetCollider(bool flag) override;
  float GetEulerY() override;
  void CheckGameEnd(bool) override {}
  void playDamageDirection(const Actor&) override {}
  void commandPlayKnockDown(const commands::Knock&) override {}
  void commandPlayKnockBack(const commands::Knock&) override {}
  void commandChargeAttack(const commands::Charge&) override {}
  void commandPlayPush(const commands::Push&) override {}
  void commandSetLocalPosition(const commands::Placement&) override {}

 private:
  void hurtCore(const Actor& killer) const;
  void showDestruction();
};

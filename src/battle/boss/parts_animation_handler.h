// A part of a summon boss. It takes hits and dies like any unit, but nothing turns it, knocks it or moves it.
#pragma once

#include "battle/units/stage_animation_handler.h"
#include "data/tables/summon_script.h"

class PartsAnimationHandler : public StageAnimationHandler {
  COMPONENT(PartsAnimationHandler, StageAnimationHandler)

  Actor core;
  int partsIndex = 0;
  SummonPartInfo partsInfo;
  bool isDontTargetPart = false;  // the special part: open only during the boss's special skill
  bool isDiePart = false, isFelt = false;

  void playCheckDie(const Actor& killer) override;
  int worth() const;         // hit points that the boss loses by its fall
  void tearOff();            // in another's battle, where the boss has felt it already
  void SetDeathDirection();  // what stays of its destruction, also from an earlier battle

  void SetCollider(bool flag) override;
  float GetEulerY() override;
  void CheckGameEnd(bool) override {}
  void playDamage() override;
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

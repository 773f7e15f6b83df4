// Actions of a raid boss's core: it aims each skill from the part that does it, and never flinches.
#pragma once

#include "battle/units/stage_animation_handler.h"

class SuperMonsterController;

class SuperMonsterAnimationHandler : public StageAnimationHandler {
  COMPONENT(SuperMonsterAnimationHandler, StageAnimationHandler)

  bool IsSuperMonster() const override { return true; }
  void SetRotation(engine::Quat rotation) override;
  float GetEulerY() override;
  Actor getSkillPart() override;
  engine::Vec3 GetSkillDirection() override;
  void SetSkillRangeImage(int skillIndex) override;
  void RemoveSkillRangeImage() override;
  void doDamageEvent(HitEvent hit, bool isMelee) override;
  void playDamage() override {}
  void doAttackerDamageEvent() override;
  void playCheckDie(const Actor& killer) override;  // the boss's parts die with it
  // Above 0 if the target lies to the right.
  static float AngleDir(engine::Vec3 fwd, engine::Vec3 targetDir) { return fwd.z * targetDir.x - fwd.x * targetDir.z; }

 protected:
  void init() override;

 private:
  engine::Ref<SuperMonsterController> supermonsterController;
  Actor aimingPart;  // the part at which the skill's indicator is shown
};

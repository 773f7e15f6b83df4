// How everybody but a summon boss fights: a skill when one is ready, an attack when the target is within reach, and
// otherwise a walk toward it.
#pragma once

#include "battle/ai/extension_ai_handler.h"

class DefaultAI : public IExtensionAIHandler {
  COMPONENT(DefaultAI, IExtensionAIHandler)

  void CreateNavMesh(engine::NavAgent& agent) override;
  void DoPattern(const PatternScript& pattern) override;
  void getDamageTarget(Units& targets) override;
  void GetSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide) override;
  float CommonAttack(int skillIndex) override;

 private:
  bool trySkill();
  void attack();
  void chase();
  void repairIdle();
  bool isChanceNormalAtkPlayOK() const;
  engine::Sequence playChanceNormalAtk();

  engine::SequenceHandle coPlayChanceNormalAtk;  // a burst of attacks, by a buff's chance
};

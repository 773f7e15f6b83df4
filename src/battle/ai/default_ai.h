// AI of all units but raid bosses: uses a skill when one is ready, attacks when the target is within reach, and
// otherwise walks toward it.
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

  engine::SequenceHandle coPlayChanceNormalAtk;  // burst of attacks that a buff triggers by chance
};

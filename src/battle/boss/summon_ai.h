// AIs of raid bosses. Each boss repeats the list of patterns in its row of the table of raids.
#pragma once

#include "battle/ai/extension_ai_handler.h"
#include "data/tables/summon_script.h"
#include "engine/base/math.h"

class SuperMonsterController;

// Does just what the list says, wherever its enemies are: it strikes, turns, and walks to the arena's edge.
class ManualSummonAI : public IExtensionAIHandler {
  COMPONENT(ManualSummonAI, IExtensionAIHandler)

  static constexpr float radius = 17.5f;  // radius of the arena, around the world's origin

  void CreateNavMesh(engine::NavAgent& agent) override;
  void StartAI() override;
  void DoPattern(const PatternScript& pattern) override;
  void getDamageTarget(Units& targets) override;
  void PlayTurn(const commands::Turn& turn) override;
  void commandManualMove(const commands::ManualMove& move) override;

 protected:
  SummonScript::PATTERN GetCurrentPattern() const;
  void PlaySkill(SummonScript::PATTERN pattern);
  int GetRandomSkillIndex() const;  // -1 only if the boss is dead, as its core does skill 0

  int currentPatternIndex = 0;

 private:
  bool IsPatternPlayOK() const;
  void PlayPattern(SummonScript::PATTERN pattern);
  void SendPlayTurn(SummonScript::PATTERN pattern) const;
  void SendCommandManualMove();
  engine::Sequence PlayMove(engine::Vec3 direction, float time);
  void endMove();
  void PlayDestructionObject(const HeroSkill& skill) const;

  engine::Ref<SuperMonsterController> supermonsterController;
  bool addMove = false;  // true after a charge: the boss walks on before its next pattern
  engine::SequenceHandle coPlayMove;
};

// Chases its target as other units do; the list says which attack comes next.
class CommonSummonAI : public ManualSummonAI {
  COMPONENT(CommonSummonAI, ManualSummonAI)

  void DoPattern(const PatternScript& pattern) override;
  void commandManualMove(const commands::ManualMove&) override {}

 private:
  int GetSkillIndex(SummonScript::PATTERN pattern) const;

  int skillIndex = -1;  // skill of the next attack; -1 until it is chosen
};

// A boss that neither walks nor turns.
class StatueSummonAI : public ManualSummonAI {
  COMPONENT(StatueSummonAI, ManualSummonAI)

  void DoPattern(const PatternScript& pattern) override;
  void PlayTurn(const commands::Turn&) override {}
  void commandManualMove(const commands::ManualMove&) override {}
};

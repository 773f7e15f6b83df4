// Base class of the AIs that decide for a unit, with the steps that they share: DefaultAI and those of raid bosses
// (boss/summon_ai.h).
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/pattern_script.h"

class HeroSkill;
class StageAIHandler;
class StageAnimationHandler;
class StageBuffHandler;
class StageUnitStatus;
namespace commands {
struct ManualMove;
struct Turn;
}  // namespace commands

class IExtensionAIHandler : public engine::Component {
  COMPONENT(IExtensionAIHandler, engine::Component)

  void Init(const engine::Ref<StageAIHandler>& ai, const engine::Ref<StageAnimationHandler>& ani,
            const engine::Ref<StageBuffHandler>& buffs, const engine::Ref<StageUnitStatus>& status);

  virtual void CreateNavMesh(engine::NavAgent& agent) = 0;
  virtual void StartAI() {}
  virtual void DoPattern(const PatternScript& pattern) = 0;  // makes one decision
  virtual void getDamageTarget(Units& targets) = 0;
  virtual void GetSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide);
  virtual GameObject CheckTarget(PatternScript::TARGET rule);
  virtual void PlayTurn(const commands::Turn&) {}
  virtual float CommonAttack(int skillIndex);  // returns its duration in seconds; 0 if there was no attack
  virtual void commandManualMove(const commands::ManualMove&) {}

  // Whether an attack is still playing. After release() the unit decides again, although the attack runs on.
  bool isAIBusy() const { return busyWith.running(); }
  void release() { busyWith = {}; }

  bool isTargetChange = false;  // the target has changed since the last move command
  bool isFirstAttack = true;    // no normal attack on the current target yet; bursts don't count
  GameObject beforeTarget;      // target of the last normal attack

 protected:
  static bool isValid(const GameObject& unit);  // whether the unit is on the field and alive

  // Replaces the target if it is gone or another one takes precedence. Returns false if the unit then has no target.
  bool ensureTarget(const PatternScript& pattern);
  float targetDistance() const;
  void playSkill(bool isFix);
  bool mayStrike() const;
  void attackTarget(int skillIndex);  // attacks the target, and remembers it so that a miss is counted
  void startAttack(int skillIndex);   // the same without remembering the target
  void approach();
  bool IsUpdateOK() const;  // whether another move command may be sent
  engine::Sequence CloseRangeImage(float duration);

  engine::Ref<StageAIHandler> aiHandler;
  engine::Ref<StageAnimationHandler> aniHandler;
  engine::Ref<StageBuffHandler> buffHandler;
  engine::Ref<StageUnitStatus> unitStatus;
  engine::SequenceHandle busyWith;

 private:
  double lastTimeMove = 0;  // game time
};

// How a unit decides: the base of the ordinary way and of the summon bosses' ways, with the steps that they share.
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
  virtual void DoPattern(const PatternScript& pattern) = 0;  // one decision
  virtual void getDamageTarget(Units& targets) = 0;
  virtual void GetSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide);
  virtual GameObject CheckTarget(PatternScript::TARGET rule);
  virtual void PlayTurn(const commands::Turn&) {}
  virtual float CommonAttack(int skillIndex);  // its seconds; 0 when there is none
  virtual void commandManualMove(const commands::ManualMove&) {}

  // An attack is still playing. Released, the unit decides again although that attack runs on.
  bool isAIBusy() const { return busyWith.running(); }
  void release() { busyWith = {}; }

  bool isTargetChange = false;  // since the last move command
  bool isFirstAttack = true;    // on this target is yet to come
  GameObject beforeTarget;      // of the last attack

 protected:
  static bool isValid(const GameObject& unit);  // on the field and alive

  // Replaces a target that is lost, or that another takes precedence over. False when none is left.
  bool keepTarget(const PatternScript& pattern);
  float targetDistance() const;
  void playSkill(bool isFix);
  bool mayStrike() const;
  void strike(int skillIndex);  // at the target, and so it can miss
  void swing(int skillIndex);   // at whoever stands there
  void approach();
  bool IsUpdateOK() const;  // another move command may go out
  engine::Sequence CloseRangeImage(float duration);

  engine::Ref<StageAIHandler> aiHandler;
  engine::Ref<StageAnimationHandler> aniHandler;
  engine::Ref<StageBuffHandler> buffHandler;
  engine::Ref<StageUnitStatus> unitStatus;
  engine::SequenceHandle busyWith;

 private:
  double lastTimeMove = 0;  // game time
};

// States in which a unit attacks or casts a skill. They place and turn the unit, and play the clip; the clip's events
// deal the damage and apply the buffs.
#pragma once

#include "battle/commands/record.h"
#include "battle/units/actor_state_core.h"
#include "core/base/game_object.h"

class HeroSkill;

// A normal attack, at the unit's attack speed.
class ActorStateSKILL0 : public ActorStateCore {
 public:
  ActorStateSKILL0() : ActorStateSKILL0(ActorState::SKILL0, 0) {}

  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override { soundSequence.stop(); }

 protected:
  ActorStateSKILL0(ActorState key, int index) : ActorStateCore(key), animationIndex(index) {}

 private:
  int animationIndex;
  engine::SequenceHandle soundSequence;
};

struct ActorStateSKILL1 : ActorStateSKILL0 {
  ActorStateSKILL1() : ActorStateSKILL0(ActorState::SKILL1, 1) {}
};

struct ActorStateSKILL2 : ActorStateSKILL0 {
  ActorStateSKILL2() : ActorStateSKILL0(ActorState::SKILL2, 2) {}
};

struct ActorStateSKILLHARD : ActorStateSKILL0 {
  // Beyond `aniSkills`: selects the clip `aniSkillHard`. No unit has that clip at present, so skill 0's is played.
  static constexpr int hardIndex = 100;
  ActorStateSKILLHARD() : ActorStateSKILL0(ActorState::SKILLHARD, hardIndex) {}
};

// An active skill. If it is interrupted before its first hit or buff, the unit keeps its battle points.
class ActorStateSKILL_FIX : public ActorStateCore {
 public:
  ActorStateSKILL_FIX() : ActorStateCore(ActorState::SKILL_FIX) {}

  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;

 protected:
  explicit ActorStateSKILL_FIX(ActorState key) : ActorStateCore(key) {}

 private:
  bool isFix() const { return GetState() == ActorState::SKILL_FIX; }
  void offerSpecialPart(bool isOn) const;
  bool aim(const HeroSkill& skill, const GameObject& target) const;
  void begin(const HeroSkill& skill);
  void SkillOff(bool isSpent);
  float GetSkillFirstHitORBuffTime() const;

  engine::Ref<engine::ClipState> animationState;
  double aniStartTime = 0;  // game time
  bool isOff = true;        // no cast is running
  engine::SequenceHandle soundSequence;
};

struct ActorStateSKILL_SELECT : ActorStateSKILL_FIX {
  ActorStateSKILL_SELECT() : ActorStateSKILL_FIX(ActorState::SKILL_SELECT) {}
};

// A hero's skill in a chain attack, during extreme slow motion.
class ActorStateSKILL_CHAIN : public ActorStateCore {
 public:
  struct Parameters {
    engine::Vec3 place{};
    GameObject target{};
    commands::Digit isInCutScene{};  // otherwise the skill is played where the hero stands
  };
  ActorStateSKILL_CHAIN() : ActorStateCore(ActorState::SKILL_CHAIN) {}

  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;

 private:
  engine::Sequence playInCutScene(engine::Ref<engine::ClipState> clip);
  engine::Sequence playSkipped(engine::Ref<engine::ClipState> clip);
  void skillOff();

  engine::SequenceHandle soundSequence;
};

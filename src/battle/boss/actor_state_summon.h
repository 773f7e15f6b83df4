// States that only a raid boss has: its normal attacks, which can cover an area, and its turn on the spot.
#pragma once

#include "battle/units/actor_state_core.h"

class ActorStateSUMMON_SKILL0 : public ActorStateCore {
 public:
  ActorStateSUMMON_SKILL0() : ActorStateSUMMON_SKILL0(ActorState::SKILL0, 0) {}

  engine::Sequence OnEnter(const CommandParameters& list) override;  // `list`: position and target of the boss
  void OnExit() override;

 protected:
  ActorStateSUMMON_SKILL0(ActorState key, int index) : ActorStateCore(key), animationIndex(index) {}

 private:
  void skillOff();

  int animationIndex;
  engine::SequenceHandle soundSequence;
};

struct ActorStateSUMMON_SKILL1 : ActorStateSUMMON_SKILL0 {
  ActorStateSUMMON_SKILL1() : ActorStateSUMMON_SKILL0(ActorState::SKILL1, 1) {}
};

struct ActorStateSUMMON_SKILL2 : ActorStateSUMMON_SKILL0 {
  ActorStateSUMMON_SKILL2() : ActorStateSUMMON_SKILL0(ActorState::SKILL2, 2) {}
};

// The clip shows the turn. The boss faces the new direction when the state ends, even if it is interrupted.
class ActorStateSUMMON_TURN : public ActorStateCore {
 public:
  ActorStateSUMMON_TURN() : ActorStateCore(ActorState::SUMMON_TURN) {}

  void Enter(const CommandParameters& list) override;  // `list`: degrees to the right, in steps of 45
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;

 private:
  engine::Vec3 euler{0};
};

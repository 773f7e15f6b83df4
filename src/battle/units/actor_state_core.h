// The base of a unit's states. A state names its key and overrides those of Enter, OnEnter and OnExit that it needs.
#pragma once

#include "battle/units/actor_state.h"
#include "battle/units/fsm_handler.h"

class StageAnimationHandler;

class ActorStateCore : public IState<ActorState> {
 public:
  explicit ActorStateCore(ActorState key) : actorState(key) {}

  void SetActorFSMHandler(StageAnimationHandler& handler) { actorFSMHandler = &handler; }
  bool IsTransition(ActorState next) const final { return mayFollow(actorState, next); }
  ActorState GetState() const final { return actorState; }

 protected:
  StageAnimationHandler& unit() const { return *actorFSMHandler; }

 private:
  ActorState actorState;
  StageAnimationHandler* actorFSMHandler = nullptr;  // owns this state, and so outlives it
};

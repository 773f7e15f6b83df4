// The states of a unit outside of its attacks and skills. Each stands in the file of its topic, beside the operations
// of the handler that lead into it.
#pragma once

#include "battle/units/actor_state_core.h"

// Until the unit is started.
class ActorStateINIT : public ActorStateCore {
 public:
  ActorStateINIT() : ActorStateCore(ActorState::INIT) {}
};

class ActorStateIDLE : public ActorStateCore {
 public:
  explicit ActorStateIDLE(ActorState key = ActorState::IDLE) : ActorStateCore(key) {}
  void Enter(const CommandParameters& list) override;
};

// Now and then it looks about.
class ActorStateIDLE_BATTLE : public ActorStateIDLE {
 public:
  ActorStateIDLE_BATTLE() : ActorStateIDLE(ActorState::IDLE_BATTLE) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// {speed}. Only the clip: it is the AI that moves the unit.
class ActorStateMOVE : public ActorStateCore {
 public:
  ActorStateMOVE() : ActorStateCore(ActorState::MOVE) {}
  void Enter(const CommandParameters& list) override;
};

// {speed of the clip, whether it loops}, or nothing. Lasts until somebody asks for another state.
class ActorStateCOME : public ActorStateCore {
 public:
  ActorStateCOME() : ActorStateCore(ActorState::COME) {}
  void Enter(const CommandParameters& list) override;
};

class ActorStateCHEER : public ActorStateCore {
 public:
  ActorStateCHEER() : ActorStateCore(ActorState::CHEER) {}
  void Enter(const CommandParameters& list) override;
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

class ActorStateESCAPE : public ActorStateCore {
 public:
  ActorStateESCAPE() : ActorStateCore(ActorState::ESCAPE) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

// {seconds, attacker}
class ActorStateFEARRUN : public ActorStateCore {
 public:
  ActorStateFEARRUN() : ActorStateCore(ActorState::FEARRUN) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

// Flinches, and goes back to what it was doing.
class ActorStateDAMAGE : public ActorStateCore {
 public:
  ActorStateDAMAGE() : ActorStateCore(ActorState::DAMAGE) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// {push, seconds}. A knockback in battle does not enter it, but slides the unit wherever this state would be allowed.
class ActorStateKNOCKBACK : public ActorStateCore {
 public:
  ActorStateKNOCKBACK() : ActorStateCore(ActorState::KNOCKBACK) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

// {point that it is thrown away from, distance}. While it lies it is open to a chain attack.
class ActorStateKNOCKDOWN : public ActorStateCore {
 public:
  ActorStateKNOCKDOWN() : ActorStateCore(ActorState::KNOCKDOWN) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

// The target of a chain attack, in real time: it gets up, stands through the attack, and falls again.
class ActorStateCHAINKNOCKDOWN : public ActorStateCore {
 public:
  ActorStateCHAINKNOCKDOWN() : ActorStateCore(ActorState::CHAINKNOCKDOWN) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

// {killer}
class ActorStateDEATH : public ActorStateCore {
 public:
  ActorStateDEATH() : ActorStateCore(ActorState::DEATH) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// {killer}
class ActorStateDEATH_DELAY : public ActorStateCore {
 public:
  ActorStateDEATH_DELAY() : ActorStateCore(ActorState::DEATH_DEALY) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// {whose buff is used, whether that is a friend, percent of its hit points that it rises with}
class ActorStateREVIVAL : public ActorStateCore {
 public:
  ActorStateREVIVAL() : ActorStateCore(ActorState::REVIVAL) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// The states of a unit outside of its attacks and skills. Those of death and revival are implemented in
// actor_states_death.cpp, the others in the stage_animation_handler_*.cpp of their topic. The parameters of a state are
// its `Parameters`, or else the record of the command that sets it.
#pragma once

#include "battle/units/actor_state_core.h"
#include "core/base/game_object.h"

// The state of a unit that hasn't begun to act: before its start, and right after a revival.
class ActorStateINIT : public ActorStateCore {
 public:
  ActorStateINIT() : ActorStateCore(ActorState::INIT) {}
};

class ActorStateIDLE : public ActorStateCore {
 public:
  explicit ActorStateIDLE(ActorState key = ActorState::IDLE) : ActorStateCore(key) {}
  void Enter(const CommandParameters& list) override;
};

// Also plays the clip "search" now and then.
class ActorStateIDLE_BATTLE : public ActorStateIDLE {
 public:
  ActorStateIDLE_BATTLE() : ActorStateIDLE(ActorState::IDLE_BATTLE) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// Only plays the clip: the AI moves the unit.
class ActorStateMOVE : public ActorStateCore {
 public:
  struct Parameters {
    float speed = 0;
  };
  ActorStateMOVE() : ActorStateCore(ActorState::MOVE) {}
  void Enter(const CommandParameters& list) override;
};

// The entrance. Lasts until another state is set.
class ActorStateCOME : public ActorStateCore {
 public:
  struct Parameters {  // can be left out
    float speed = 1;   // of the clip
    bool loops = false;
  };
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

// Runs away in fear.
class ActorStateFEARRUN : public ActorStateCore {
 public:
  struct Parameters {
    float time = 0;  // seconds
    GameObject attacker{};
  };
  ActorStateFEARRUN() : ActorStateCore(ActorState::FEARRUN) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

// The unit flinches, and returns to its previous state.
class ActorStateDAMAGE : public ActorStateCore {
 public:
  ActorStateDAMAGE() : ActorStateCore(ActorState::DAMAGE) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// No unit enters this state at present: a knockback slides the unit in its current state, if that allows a transition
// to KNOCKBACK.
class ActorStateKNOCKBACK : public ActorStateCore {
 public:
  struct Parameters {
    engine::Vec3 push{};
    float time = 0;  // seconds
  };
  ActorStateKNOCKBACK() : ActorStateCore(ActorState::KNOCKBACK) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

// While the unit lies, it can be the target of a chain attack.
class ActorStateKNOCKDOWN : public ActorStateCore {
 public:
  struct Parameters {
    engine::Vec3 center{};  // the point that the unit is thrown away from
    float distance = 0;
  };
  ActorStateKNOCKDOWN() : ActorStateCore(ActorState::KNOCKDOWN) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

// The target of a chain attack gets up, stands during the attack, and falls again, all in real time.
class ActorStateCHAINKNOCKDOWN : public ActorStateCore {
 public:
  ActorStateCHAINKNOCKDOWN() : ActorStateCore(ActorState::CHAINKNOCKDOWN) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
  void OnExit() override;
};

class ActorStateDEATH : public ActorStateCore {
 public:
  ActorStateDEATH() : ActorStateCore(ActorState::DEATH) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// The death of a hero who can be revived later.
class ActorStateDEATH_DELAY : public ActorStateCore {
 public:
  ActorStateDEATH_DELAY() : ActorStateCore(ActorState::DEATH_DEALY) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

class ActorStateREVIVAL : public ActorStateCore {
 public:
  ActorStateREVIVAL() : ActorStateCore(ActorState::REVIVAL) {}
  engine::Sequence OnEnter(const CommandParameters& list) override;
};

// A state machine whose states are registered under keys and run as timed sequences of its component.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/scene_object.h"

class CommandParameters;

// A state. One object is used for every entry into it, so data of a single entry belongs into the sequence.
template <class Key>
class IState {
 public:
  virtual ~IState() = default;

  virtual bool IsTransition(Key next) const = 0;
  virtual Key GetState() const = 0;
  // Also called on an inactive object, where no sequence runs.
  virtual void Enter(const CommandParameters&) {}
  // Runs until the state is left. The parameters belong to the caller, and are gone after the first wait.
  virtual engine::Sequence OnEnter(const CommandParameters&) { return {}; }
  virtual void OnExit() {}
};

// Silently ignores requests for a transition that isn't allowed, and all requests during a transition, that is, by
// OnExit, by Enter and by OnEnter before its first wait: a state has to request its successor in a later step.
template <class Key>
class FSMHandler : public engine::Component {
 public:
  void AddState(std::unique_ptr<IState<Key>> state) {
    const auto place = std::size_t(state->GetState());
    if (StateList.size() <= place) StateList.resize(place + 1);
    if (!StateList[place]) StateList[place] = std::move(state);
  }

  // Both are the key 0 as long as there has been no such state.
  Key GetNowState() const { return NowActorState; }
  Key GetPrevState() const { return PrevActorState; }
  // Whether the current state allows a transition to `next`.
  bool IsTransition(Key next) const { return !NowState || NowState->IsTransition(next); }

  void SetState(Key key, const CommandParameters& list) {
    IState<Key>* next = std::size_t(key) < StateList.size() ? StateList[std::size_t(key)].get() : nullptr;
    if (isLock || !next || !IsTransition(key)) return;
    if (!NowState) return enter(*next, list);

    const Lock lock(isLock);
    runningSequence.stop();
    NowState->OnExit();
    PrevActorState = NowActorState;
    enter(*next, list);
  }

 private:
  // Resets the flag at the end of a transition, even if a state throws.
  struct Lock {
    explicit Lock(bool& flag) : locked(flag) { locked = true; }
    ~Lock() { locked = false; }
    bool& locked;
  };

  void enter(IState<Key>& state, const CommandParameters& list) {
    NowState = &state;
    NowActorState = state.GetState();
    state.Enter(list);
    if (object().activeInTree()) runningSequence = start(state.OnEnter(list));
  }

  std::vector<std::unique_ptr<IState<Key>>> StateList;  // by key
  IState<Key>* NowState = nullptr;
  Key NowActorState{};
  Key PrevActorState{};
  engine::SequenceHandle runningSequence;
  bool isLock = false;
};

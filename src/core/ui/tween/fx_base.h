// A tween: a change of an object that takes its time, such as a move. A run has three phases, one after the other, and
// ends where it is when its object is hidden.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/fade.h"

class FxBase : public engine::Component {
  COMPONENT(FxBase, engine::Component)

  GameObject _owner;  // what changes; none: its own object
  FIELDS(_owner)

  // A second run goes on beside the first.
  engine::SequenceHandle Execute() { return start(CoExecute()); }
  engine::Sequence CoExecute();
  // Whether a run has ever come past its beginning.
  bool IsExecute() const { return _execute; }
  OPERATIONS(Execute)

  void onCreated() override;

 protected:
  virtual void Init() {}
  virtual engine::Sequence OnBegin() { return {}; }
  virtual engine::Sequence OnExecute() = 0;
  virtual engine::Sequence OnEnd() { return {}; }

 private:
  bool _execute = false;
};

// Base class of tweens: changes of an object over time, such as a move. A run has three phases (`OnBegin`, `OnExecute`,
// `OnEnd`), and stops midway if the tween's object is hidden.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/fade.h"

class FxBase : public engine::Component {
  COMPONENT(FxBase, engine::Component)

  GameObject _owner;  // the object to change; by default the tween's own
  FIELDS(_owner)

  // Starts a run; earlier runs continue beside it.
  engine::SequenceHandle Execute() { return start(CoExecute()); }
  engine::Sequence CoExecute();
  // Whether any run has got past `OnBegin`.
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

// A change of an object that takes its time, such as a move. It begins when it is told to.
#pragma once

#include "engine/scene/component.h"

class FxBase : public engine::Component {
  COMPONENT(FxBase, engine::Component)

  engine::Ref<engine::SceneObject> _owner;  // what changes; none: its own object
  FIELDS(_owner)

  void Execute() { start(OnExecute()); }

  void onCreated() override;

 protected:
  virtual engine::Sequence OnExecute() { co_return; }
};

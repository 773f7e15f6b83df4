// Lets a pooled effect follow a node over the ground without tilting with it.
#pragma once

#include "core/base/game_object.h"

class FxEffect;

class RunDummy : public engine::Component {
  COMPONENT(RunDummy, engine::Component)

  void Init(const GameObject& node);

  void onFrame() override;

 private:
  GameObject tr;  // the node
  engine::Ref<FxEffect> fxe;
};

// Lets a pooled effect follow a node over the ground without tilting with it.
#pragma once

#include "core/base/game_object.h"

class FxEffect;

class RunDummy : public engine::Component {
  COMPONENT(RunDummy, engine::Component)

  void Init(const GameObject& node);
  // Alternative to onFrame, for a disabled component: updates only the position, every `frequency` seconds.
  engine::Sequence SetPos(float frequency);

  void onFrame() override;

 private:
  void place();

  GameObject tr;  // the followed node
  engine::Ref<FxEffect> fxe;
};

// Lets a pooled effect follow a node over the ground without tilting with it.
#pragma once

#include "core/base/game_object.h"

class FxEffect;

class RunDummy : public engine::Component {
  COMPONENT(RunDummy, engine::Component)

  void Init(const GameObject& node);
  // In place of that, for a follower that is switched off: every so many seconds, and without turning.
  engine::Sequence SetPos(float frequency);

  void onFrame() override;

 private:
  void place();

  GameObject tr;  // the node
  engine::Ref<FxEffect> fxe;
};

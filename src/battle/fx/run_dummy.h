// Lets a pooled effect follow a node over the ground without tilting with it.
#pragma once

#include "engine/scene/component.h"

class FxEffect;

class RunDummy : public engine::Component {
  COMPONENT(RunDummy, engine::Component)

  void Init(const engine::Ref<engine::SceneObject>& node);

  void onFrame() override;

 private:
  engine::Ref<engine::SceneObject> tr;  // the node
  engine::Ref<FxEffect> fxe;
};

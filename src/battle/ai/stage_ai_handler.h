// Decides what a unit does. So far it does nothing.
#pragma once

#include <vector>

#include "engine/scene/component.h"

class StageAIHandler : public engine::Component {
  COMPONENT(StageAIHandler, engine::Component)

  bool isEnd() const { return ended; }
  // Adds those whom its present attack hurts.
  void getDamageTarget(std::vector<engine::Ref<engine::SceneObject>>& targets) const;

  bool ended = false;
  engine::Ref<engine::SceneObject> target;
};

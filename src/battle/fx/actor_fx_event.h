// A unit's effects. So far only whom they are meant for.
#pragma once

#include <vector>

#include "engine/scene/component.h"

class ActorFxEvent : public engine::Component {
  COMPONENT(ActorFxEvent, engine::Component)
  using Units = std::vector<engine::Ref<engine::SceneObject>>;

  Units targets;
  const Units& getTargets() const { return targets; }
};

// Circular obstacle that agents walk round while it is enabled.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class NavObstacle : public Component {
  COMPONENT(NavObstacle, Component)

  Vec3 center{0};  // in the object
  float radius = 0.5f;
  FIELDS(center, radius)

  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace engine

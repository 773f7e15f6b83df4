// A pillar that falls across the field, along its right axis, and knocks down whoever stands there.
#pragma once

#include "engine/scene/component.h"

class KnockDownObjectHandler : public engine::Component {
  COMPONENT(KnockDownObjectHandler, engine::Component)

  void CheckCollision();  // as it reaches the ground
};

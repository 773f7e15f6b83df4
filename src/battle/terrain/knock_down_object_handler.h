// A pillar that falls across the battlefield, along its right axis, and knocks down the units in its way.
#pragma once

#include "engine/scene/component.h"

class KnockDownObjectHandler : public engine::Component {
  COMPONENT(KnockDownObjectHandler, engine::Component)

  void CheckCollision();  // call this when the pillar reaches the ground
};

// A ruin in the arena of a summon boss, which the boss's skills bring down. So far it just vanishes.
#pragma once

#include "engine/scene/scene_object.h"

class DestructionObjectHandler : public engine::Component {
  COMPONENT(DestructionObjectHandler, engine::Component)

  void PlayDeath() { object().setActive(false); }
};

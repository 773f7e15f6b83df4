// A ruin in the arena of a raid boss. It collapses when an attack or skill of the boss hits it, or when anything
// but a hero pushes into it.
#pragma once

#include "core/base/game_object.h"

class DestructionObjectHandler : public engine::Component {
  COMPONENT(DestructionObjectHandler, engine::Component)

  void PlayDeath();  // does nothing from the second call on

  void onContact(const engine::Contact& contact) override;

 private:
  bool isCollision = false;  // the ruin has begun to collapse
};

// A ruin in the arena of a summon boss. It falls to the boss's skills, and to whatever but a hero pushes into it.
#pragma once

#include "core/base/game_object.h"

class DestructionObjectHandler : public engine::Component {
  COMPONENT(DestructionObjectHandler, engine::Component)

  void PlayDeath();  // it falls once

  void onContact(const engine::Contact& contact) override;

 private:
  bool isCollision = false;  // it has begun to fall
};

// One step of a battle that a replay repeats. So far there is one, which is carried out at once.
#pragma once

#include "engine/base/ref.h"

namespace engine {
class SceneObject;
}

class Command {
 public:
  enum KIND { HERO_INFO = -2, START_DIRECTION = -1, GAME_PLAY = 0 };
  enum Type { commandStartDirection = 27 };

  static void send(KIND kind, const engine::Ref<engine::SceneObject>& go, Type command);
};

// The way out of the running game: back to the start, without leaving the application.
#pragma once

#include "engine/base/ref.h"

namespace engine {
class SceneObject;
}

class GameEnd {
 public:
  // What must not outlive a soft restart.
  static void AddSingleton(const engine::Ref<engine::SceneObject>& go);
  // The soft restart: all that was added goes, and the start scene opens anew.
  static void DestorySingletonAndGameStart();
};

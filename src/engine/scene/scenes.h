// The loaded scenes: one hidden root each, one more for what survives loads, and one for templates.
#pragma once

#include "engine/scene/world.h"

namespace engine {

struct Scenes {
  static SceneObject* active();
  static void runLoads();  // the frame's step for loads that were asked for
  static void clear();     // what the next load would take away goes now
  static void empty();     // the application ends: every object goes, but for templates
  static void close();     // those too
  static void open();      // an empty scene to begin with
};

}  // namespace engine

// The loaded scenes: a hidden root for each, one for objects that survive loads, and one for templates.
#pragma once

#include "engine/scene/world.h"

namespace engine {

struct Scenes {
  static SceneObject* active();
  static void runLoads();  // called once a frame: runs the requested loads and unloads
  static void clear();     // destroys all objects that the next load would remove
  static void empty();     // called when the application ends: destroys every object except templates
  static void close();     // then destroys the templates and the roots
  static void open();      // creates the roots and an empty scene
};

}  // namespace engine

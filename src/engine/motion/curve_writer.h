// Moves objects along a motion's curves. It remembers the value that each property has at rest. If layout or other code
// has written another value meanwhile, that becomes the new value at rest.
#pragma once

#include <vector>

#include "engine/motion/clip.h"
#include "engine/scene/scene_object.h"

namespace engine {

class CanvasGroup;

class CurveWriter {
 public:
  void write(SceneObject& animated, const Motion& motion, float time);
  // Restores the values at rest, except where other code has written since.
  void putBack();

 private:
  struct Rest {
    Ref<SceneObject> object;
    Curve::Property property;
    Ref<CanvasGroup> group;  // holds the alpha of an interface element
    Vec4 value;
    Vec4 written;
  };
  class Target;

  Rest& restOf(SceneObject& object, Curve::Property property);

  std::vector<Rest> rests_;
};

}  // namespace engine

// Moves objects along a motion's curves. It remembers where each of them rests: a place that somebody else has written
// meanwhile, layout or code, is the new one.
#pragma once

#include <vector>

#include "engine/motion/clip.h"
#include "engine/scene/scene_object.h"

namespace engine {

class CanvasGroup;

class CurveWriter {
 public:
  void write(SceneObject& animated, const Motion& motion, float time);
  // Everything where it rests, but for what somebody else has written.
  void putBack();

 private:
  struct Rest {
    Ref<SceneObject> object;
    Curve::Property property;
    Ref<CanvasGroup> group;  // that holds the alpha of an element
    Vec4 value;
    Vec4 written;
  };
  class Target;

  Rest& restOf(SceneObject& object, Curve::Property property);

  std::vector<Rest> rests_;
};

}  // namespace engine

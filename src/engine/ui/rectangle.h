// Where an interface element stands and how large it is, within its parent's rectangle.
#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

class Rectangle : public Component {
  COMPONENT(Rectangle, Component)

  void onAdded() override { object().rectangle_ = this; }

  // What the object tells of changes; places are worked out when they are next asked for.
  void settle() {}
  void positionWritten() {}
  void parentChanged() {}
  void childrenChanged() {}
};

}  // namespace engine

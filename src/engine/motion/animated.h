// Base of the components that are updated in the frame's animation step.
#pragma once

#include "engine/scene/component.h"

namespace engine {

class Animated : public Component {
  COMPONENT(Animated, Component)

  void onEnabled() override;
  void onDisabled() override;

  virtual void animate() = 0;
  static void animateAll();  // one frame, in the order of becoming active
};

}  // namespace engine

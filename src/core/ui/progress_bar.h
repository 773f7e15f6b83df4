// A bar that fills by itself, in two and a half seconds of game time.
#pragma once

#include "engine/scene/component.h"

namespace engine {
class Image;
}

class ProgressBar : public engine::Component {
  COMPONENT(ProgressBar, engine::Component)

  engine::Ref<engine::Image> _bar;
  FIELDS(_bar)

  void SetPercentage();  // from empty
  OPERATIONS(SetPercentage)

 private:
  engine::Sequence fillUp();
};

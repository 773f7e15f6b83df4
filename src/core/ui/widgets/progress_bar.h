// A bar that fills by itself, in two and a half seconds of game time.
#pragma once

#include "core/base/game_object.h"

class ProgressBar : public engine::Component {
  COMPONENT(ProgressBar, engine::Component)

  engine::Ref<engine::Image> _bar;
  FIELDS(_bar)

  void SetPercentage();  // from empty
  OPERATIONS(SetPercentage)

 private:
  engine::Sequence fillUp();
};

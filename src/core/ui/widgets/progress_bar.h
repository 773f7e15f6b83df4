// A progress bar that fills by itself, in 2.5 seconds of game time.
#pragma once

#include "core/base/game_object.h"

class ProgressBar : public engine::Component {
  COMPONENT(ProgressBar, engine::Component)

  engine::Ref<engine::Image> _bar;
  FIELDS(_bar)

  void SetPercentage();  // starts from 0
  OPERATIONS(SetPercentage)

 private:
  engine::Sequence fillUp();
};

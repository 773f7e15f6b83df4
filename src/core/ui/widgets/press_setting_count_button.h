// A button that goes on counting while it is held:
//   counting = start(PressSettingCountButton::TouchStart([this] { OnClickPlus(); }));   // when it is pressed
//   counting.stop();                                                                    // when it is let go
#pragma once

#include <functional>

#include "engine/scene/sequence.h"

class PressSettingCountButton {
 public:
  static constexpr float touchDelay = 0.5f;        // seconds to the second time
  static constexpr float touchActionDelay = 0.1f;  // and from then on

  static engine::Sequence TouchStart(std::function<void()> action);
};

// Makes the picture beside it blink.
#pragma once

#include "core/base/game_object.h"

class ImageBlink : public engine::Component {
  COMPONENT(ImageBlink, engine::Component)

  float Delay = 0.5f;     // seconds of game time from on to off, at least 0.1
  bool Starting = false;  // it blinks
  FIELDS(Delay)

  void StartBlinking();
  void StopBlinking();
  OPERATIONS(StartBlinking, StopBlinking)

  void onCreated() override;
  void onDisabled() override { StopBlinking(); }

 private:
  engine::Sequence blink();
  engine::Ref<engine::Graphic> targetImage() const;
};

// Makes the object's image blink.
#pragma once

#include "core/base/game_object.h"

class ImageBlink : public engine::Component {
  COMPONENT(ImageBlink, engine::Component)

  float Delay = 0.5f;     // seconds of game time between on and off, at least 0.1
  bool Starting = false;  // whether it blinks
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

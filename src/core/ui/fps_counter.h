// Counts the frames of each half second of real time.
#pragma once

#include <string>

#include "engine/scene/component.h"

class FPSCounter : public engine::Component {
  COMPONENT(FPSCounter, engine::Component)

  std::string fps() const;  // "30 FPS"

  void onEnabled() override;
  void onFrame() override;

 private:
  int _fpsAccumulator = 0;
  double _fpsNextPeriod = 0;  // when it ends
  int _currentFps = 0;
};

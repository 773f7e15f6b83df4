// Measures the frame rate, in periods of half a second of real time.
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
  double _fpsNextPeriod = 0;  // when the period ends, in real time
  int _currentFps = 0;
};

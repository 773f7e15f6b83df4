#include "core/ui/fps_counter.h"

#include "engine/base/format.h"
#include "engine/scene/clock.h"

using namespace engine;

REGISTER(FPSCounter)

namespace {

constexpr double FpsMeasurePeriod = 0.5;  // seconds

}  // namespace

void FPSCounter::onEnabled() {
  _fpsAccumulator = 0;
  _fpsNextPeriod = gameClock().realTime + FpsMeasurePeriod;
}

void FPSCounter::onFrame() {
  ++_fpsAccumulator;
  if (gameClock().realTime <= _fpsNextPeriod) return;
  _currentFps = int(_fpsAccumulator / FpsMeasurePeriod);
  _fpsAccumulator = 0;
  _fpsNextPeriod += FpsMeasurePeriod;
}

std::string FPSCounter::fps() const { return format("{0} FPS", _currentFps); }

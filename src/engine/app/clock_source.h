// Advances the clock; only the frame loop does so.
#pragma once

#include "engine/scene/clock.h"

namespace engine {

void resetClock();
// Both advance the clock by one frame: the first by 1 / targetFrameRate() seconds, the second by `realSeconds`.
void advanceClock();
void advanceClock(float realSeconds);

}  // namespace engine

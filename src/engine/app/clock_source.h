// Advances the clock; only the frame loop does so.
#pragma once

#include "engine/scene/clock.h"

namespace engine {

void resetClock();
// By the fixed frame time of a virtual run, or by the real seconds that have passed.
void advanceClock();
void advanceClock(float realSeconds);

}  // namespace engine

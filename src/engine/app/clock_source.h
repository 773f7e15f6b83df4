// Advances the clock; only the frame loop does so.
#pragma once

#include "engine/scene/clock.h"

namespace engine {

void resetClock();
// Both advance it by a frame: of the fixed length of a virtual run, or of the real seconds that have passed.
void advanceClock();
void advanceClock(float realSeconds);

}  // namespace engine

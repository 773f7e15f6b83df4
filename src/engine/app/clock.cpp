#include "engine/scene/clock.h"

#include <algorithm>
#include <atomic>

#include "engine/app/clock_source.h"

namespace engine {

namespace {

// In seconds. A longer frame advances game time only by this (times the time scale), so that nothing leaps after it.
constexpr float longestFrame = 1.f / 3;

Clock now;
std::atomic<double> sharedTime = 0;  // now.realTime
int frameRate = 30;

}  // namespace

const Clock& gameClock() { return now; }
double sharedRealTime() { return sharedTime; }

void setTimeScale(float scale) { now.timeScale = std::max(scale, 0.f); }

int targetFrameRate() { return frameRate; }
void setTargetFrameRate(int framesPerSecond) { frameRate = std::clamp(framesPerSecond, 1, 240); }

void resetClock() {
  now = {};
  now.frame = 1;
  sharedTime = 0;
  frameRate = 30;
}

void advanceClock() { advanceClock(1.f / float(frameRate)); }

void advanceClock(float realSeconds) {
  ++now.frame;
  now.realFrameTime = realSeconds;
  now.realTime += double(realSeconds);
  sharedTime = now.realTime;
  now.frameTime = std::min(realSeconds, longestFrame) * now.timeScale;
  now.gameTime += double(now.frameTime);
}

}  // namespace engine

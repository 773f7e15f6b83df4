// Game time follows the time scale; real time does not. Offscreen and headless runs step both by a fixed frame time.
#pragma once

#include <cstdint>

namespace engine {

struct Clock {
  double gameTime = 0;  // seconds since the start
  double realTime = 0;
  float frameTime = 0;  // game time that this frame covers
  float realFrameTime = 0;
  float timeScale = 1;
  std::uint64_t frame = 0;

  static constexpr float physicsStep = 0.02f;
};

const Clock& gameClock();
// Returns gameClock().realTime; can be called on any thread.
double sharedRealTime();
// 0 pauses game time: frames continue with a frame time of 0. Takes effect at the next frame.
void setTimeScale(float scale);

// Frames per second: the goal in a window, and the exact rate of a virtual clock.
int targetFrameRate();
void setTargetFrameRate(int framesPerSecond);

}  // namespace engine

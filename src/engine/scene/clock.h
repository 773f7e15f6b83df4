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
// 0 stands still: frames go on with a frame time of 0. Takes effect with the next frame.
void setTimeScale(float scale);

// Frames a second that a window aims at and that a virtual clock steps by.
int targetFrameRate();
void setTargetFrameRate(int framesPerSecond);

}  // namespace engine

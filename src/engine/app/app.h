// The running application: one frame after the other, in a window, offscreen or headless. The game can't tell which.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>

#include "engine/draw/run_mode.h"

namespace engine {

class Screen;
class DrawingAhead;
class SoundDevice;

struct AppOptions {
  RunMode mode = RunMode::Headless;
  int width = 1280, height = 720;  // of the picture or window, in pixels
  bool fullScreen = false;
  std::string title{};
  // How long a run on virtual time waits for a server before time goes on without its answer.
  std::chrono::milliseconds patience{5000};
  std::function<void()> afterDrawing = [] {};  // called in each frame
};

// There is only one at a time. Its destructor destroys every object.
class App {
 public:
  explicit App(const AppOptions& options = {});
  ~App();
  App(const App&) = delete;
  App& operator=(const App&) = delete;

  void frame();
  void frames(int count);
  // Both run frames: until so much game time has passed, or until the condition holds. `runUntil` returns false if the
  // condition doesn't hold in time.
  void runFor(float gameSeconds);
  bool runUntil(const std::function<bool()>& condition, float atMostRealSeconds = 30);
  // Runs frames until `quit` is called.
  void run();

 private:
  void tick();
  void readAnswers();
  void readInput();
  void physicsSteps();
  void draw();

  std::unique_ptr<Screen> screen_;
  const bool paced_;  // follows the real clock
  std::chrono::steady_clock::time_point lastFrame_;
  double physicsTime_ = 0;
  std::unique_ptr<SoundDevice> sound_;          // nullptr without a window
  std::unique_ptr<DrawingAhead> drawingAhead_;  // nullptr without a window
  const std::chrono::milliseconds patience_;
  const std::function<void()> afterDrawing_;
  bool waitsForReplies_ = true;  // whether to wait for replies; false after a timeout, until no request is pending
};

// Ends the frame loop after the current frame.
void quit();

// The running application's screen.
Screen& screen();

}  // namespace engine

// The running application: one frame after the other, in a window, offscreen or headless. The game can't tell which.
#pragma once

#include <functional>

namespace engine {

enum class RunMode {
  Window,     // paced at the target frame rate
  Offscreen,  // the same pictures, drawn into memory
  Headless,   // nothing is drawn
};

struct AppOptions {
  RunMode mode = RunMode::Headless;
};

// There is one at a time. Its end destroys every object.
class App {
 public:
  explicit App(const AppOptions& options = {});
  ~App();
  App(const App&) = delete;
  App& operator=(const App&) = delete;

  void frame();
  void frames(int count);
  // Frames until so much game time has passed, or until the condition holds; false when it never did.
  void runFor(float gameSeconds);
  bool runUntil(const std::function<bool()>& condition, float atMostRealSeconds = 30);
  // Frames until quit is called.
  void run();

 private:
  void physicsSteps();

  AppOptions options_;
  double physicsTime_ = 0;
};

void quit();

}  // namespace engine

#include "engine/app/app.h"

#include "engine/app/clock_source.h"
#include "engine/audio/sound_device.h"
#include "engine/device/input.h"
#include "engine/draw/screen.h"
#include "engine/motion/animated.h"
#include "engine/physics/layers.h"
#include "engine/physics/nav_agent.h"
#include "engine/physics/simulation.h"
#include "engine/data/packages.h"
#include "engine/data/template.h"
#include "engine/motion/animated.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scenes.h"
#include "engine/scene/schedule.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painting.h"
#include "engine/ui/pointer.h"

namespace engine {

namespace {

bool quitAsked = false;
Screen* currentScreen = nullptr;

std::unique_ptr<Screen> open(const AppOptions& options) {
  const ScreenSettings::Way way = options.mode == RunMode::Window      ? ScreenSettings::Window
                                  : options.mode == RunMode::Offscreen ? ScreenSettings::Offscreen
                                                                       : ScreenSettings::Headless;
  std::unique_ptr<Screen> opened =
      Screen::open({way, options.width, options.height, options.fullScreen, options.title});
  if (!opened) throw std::runtime_error("there is no display to play on");
  return opened;
}

}  // namespace

App::App(const AppOptions& options)
    : screen_(open(options)), paced_(options.mode == RunMode::Window), lastFrame_(std::chrono::steady_clock::now()) {
  quitAsked = false;
  currentScreen = screen_.get();
  input() = {};
  pointer() = {};
  fitCanvases(screen_->pixelSize());
  resetClock();
  resetLayers();
  if (options.mode == RunMode::Window) sound_ = std::make_unique<SoundDevice>();
  Scenes::open();
  setSceneSource(buildScene);
}

App::~App() {
  Scenes::empty();
  unloadEverything();
  Scenes::close();
  currentScreen = nullptr;
}

Screen& screen() { return *currentScreen; }

void App::frame() {
  tick();
  readInput();
  physicsSteps();
  Lifecycle::runStarted();
  NavAgent::walkAll();
  Lifecycle::runFrameHandlers();
  schedule::runCallsAndSequences();
  Animated::animateAll();
  draw();
  Lifecycle::freeDestroyed();
  Scenes::runLoads();
}

// A window follows the real clock; all else steps evenly, however long a frame takes.
void App::tick() {
  const auto now = std::chrono::steady_clock::now();
  const std::chrono::duration<float> passed = now - std::exchange(lastFrame_, now);
  if (paced_)
    advanceClock(passed.count());
  else
    advanceClock();
}

void App::readInput() {
  screen_->readEvents(input());
  input().nextFrame();
  if (input().closeRequested()) quit();
  pointer().follow(input());
}

void App::draw() {
  screen_->setFrameRate(targetFrameRate());
  Painter& painter = screen_->begin();
  fitCanvases(screen_->pixelSize());
  drawCameraCanvases(painter, ~0u);
  drawOverlays(painter);
  screen_->show();
}

void App::physicsSteps() {
  while (physicsTime_ + Clock::physicsStep <= clock().gameTime + 1e-5) {
    physicsTime_ += Clock::physicsStep;
    Lifecycle::runPhysicsHandlers();
    Simulation::moveBodies();
    Simulation::tellContacts();
    schedule::resumeAfterPhysicsStep();
  }
}

void App::frames(int count) {
  for (int i = 0; i < count; ++i) frame();
}

void App::runFor(float gameSeconds) {
  const double end = clock().gameTime + double(gameSeconds);
  while (clock().gameTime + 1e-5 < end) frame();
}

bool App::runUntil(const std::function<bool()>& condition, float atMostRealSeconds) {
  const double end = clock().realTime + double(atMostRealSeconds);
  while (!condition()) {
    if (clock().realTime >= end) return false;
    frame();
  }
  return true;
}

void App::run() {
  while (!quitAsked) frame();
}

void quit() { quitAsked = true; }

}  // namespace engine

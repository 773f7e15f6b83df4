#include "engine/app/app.h"

#include "engine/app/clock_source.h"
#include "engine/motion/animated.h"
#include "engine/physics/layers.h"
#include "engine/physics/simulation.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scenes.h"
#include "engine/scene/schedule.h"

namespace engine {

namespace {

bool quitAsked = false;

}  // namespace

App::App(const AppOptions& options) : options_(options) {
  quitAsked = false;
  resetClock();
  resetLayers();
  Scenes::open();
}

App::~App() { Scenes::quit(); }

void App::frame() {
  advanceClock();
  physicsSteps();
  Lifecycle::runStarted();
  Lifecycle::runFrameHandlers();
  schedule::runCallsAndSequences();
  Animated::animateAll();
  Lifecycle::freeDestroyed();
  Scenes::runLoads();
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

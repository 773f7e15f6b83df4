/*
 * Opens the screen, sets up the state that the engine shares, and runs the game frame by frame.
 * Each frame goes through a fixed order: time, replies from the network, input, physics, the
 * handlers of objects, drawing, and last the freeing of objects and loading of scenes. The other
 * ways to run the game repeat this frame until a count, a time, a condition or a request to quit
 * ends them. The request and the current screen are shared by the whole program, so there can be
 * only one App at a time.
 */
#include "engine/app/app.h"

#include "engine/app/clock_source.h"
#include "engine/app/quit.h"
#include "engine/audio/sound_device.h"
#include "engine/base/log.h"
#include "engine/data/draw_ahead.h"
#include "engine/data/packages.h"
#include "engine/data/pictures.h"
#include "engine/data/template.h"
#include "engine/device/input.h"
#include "engine/draw/screen.h"
#include "engine/motion/animated.h"
#include "engine/net/http.h"
#include "engine/net/web_socket.h"
#include "engine/physics/nav_agent.h"
#include "engine/physics/simulation.h"
#include "engine/scene/layers.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scenes.h"
#include "engine/scene/schedule.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painting.h"
#include "engine/ui/pointer.h"

namespace engine {

namespace {

bool quitAsked = false;
// Set only while an App exists. screen() relies on this, and leaveAtOnce uses it to tell whether
// the game is still running.
Screen* currentScreen = nullptr;

std::unique_ptr<Screen> open(const AppOptions& options) {
  std::unique_ptr<Screen> opened =
      Screen::open({options.mode, options.width, options.height, options.fullScreen, options.title});
  if (!opened) throw std::runtime_error("there is no display to play on");
  return opened;
}

// If the display is lost, its library exits the program in the middle of a frame. The objects that exist then can't be
// destroyed safely, so the process ends at once.
void leaveAtOnce() {
  // After a normal end the destructor has cleared the pointer, so the exit goes on as usual.
  if (currentScreen) std::_Exit(1);
}

}  // namespace

App::App(const AppOptions& options)
    : screen_(open(options)),
      paced_(options.mode == RunMode::Window),
      lastFrame_(std::chrono::steady_clock::now()),
      patience_(options.patience),
      afterDrawing_(options.afterDrawing) {
  // This state outlives an App, so a second one in the same process would otherwise start with the
  // input and the quit request of the first.
  quitAsked = false;
  currentScreen = screen_.get();
  input() = {};
  pointer() = {};
  fitCanvases(screen_->pixelSize());
  resetClock();
  resetLayersMeet();
  if (options.mode == RunMode::Window) {
    sound_ = std::make_unique<SoundDevice>();
    drawingAhead_ = std::make_unique<DrawingAhead>();
    if (const Ref<Sprite> icon = loadBuiltin<Sprite>("window_icon")) screen_->setIcon(icon->bitmap().unpacked());
    std::atexit(leaveAtOnce);
  }
  Scenes::open();
  setSceneSource(buildScene);
}

App::~App() {
  // The order matters: drawing ahead ends before the pictures are unloaded, and the scenes are
  // emptied before the assets that their objects use. The screen stays reachable until the end,
  // for code that still asks for it on the way.
  drawingAhead_.reset();
  Scenes::empty();
  unloadEverything();
  Scenes::close();
  currentScreen = nullptr;
}

Screen& screen() { return *currentScreen; }

void App::frame() {
  tick();
  readAnswers();
  readInput();
  physicsSteps();
  Lifecycle::runStarted();
  NavAgent::walkAll();
  Lifecycle::runFrameHandlers();
  schedule::runCallsAndSequences();
  Animated::animateAll();
  Lifecycle::runFrameEndHandlers();
  draw();
  afterDrawing_();
  // Objects destroyed during the frame are freed only now, after the last step that could still
  // meet them. Scenes are loaded after that, so a change of scene never happens in the middle of a
  // frame.
  Lifecycle::freeDestroyed();
  Scenes::runLoads();
}

// In a window, time follows the real clock; otherwise it advances by a fixed step, however long a frame takes.
void App::tick() {
  const auto now = std::chrono::steady_clock::now();
  // The exchange stores the new time and returns the old one, so the time between two frames is
  // neither lost nor counted twice.
  const std::chrono::duration<float> passed = now - std::exchange(lastFrame_, now);
  if (paced_)
    advanceClock(passed.count());
  else
    advanceClock();
}

// Handles requests, sockets and the log. On virtual time it waits for pending replies, so that time doesn't run ahead
// of the server.
void App::readAnswers() {
  http::poll();
  if (!paced_) {
    // The patience is for one wait. If it runs out, waitsForReplies_ stays false and later frames
    // go on without waiting, until no request is pending and the flag is set again below.
    // Otherwise one slow reply would hold up every frame.
    const auto end = std::chrono::steady_clock::now() + patience_;
    while (http::busy() && waitsForReplies_) {
      http::wait(std::chrono::milliseconds(20));
      http::poll();
      waitsForReplies_ = std::chrono::steady_clock::now() < end;
    }
    if (!http::busy()) waitsForReplies_ = true;
  }
  WebSocket::pollAll();
  forwardThreadLogLines();
}

void App::readInput() {
  screen_->readEvents(input());
  // Repeated in each frame, as the events just read may have changed the size of the window.
  fitCanvases(screen_->pixelSize());
  input().nextFrame();
  if (input().closeRequested()) quit();
  pointer().follow(input());
}

void App::draw() {
  screen_->setFrameRate(targetFrameRate());
  screen_->show([](Painter& painter) { guarded("drawing", [&painter] { drawPicture(painter); }); });
}

void App::physicsSteps() {
  // Physics runs in steps of fixed length, so a frame may have none or several. With steps of 0.02
  // seconds, a first frame of 0.05 runs two and leaves 0.01 for the next frame. The small
  // tolerance keeps rounding from delaying a step that is due.
  while (physicsTime_ + Clock::physicsStep <= gameClock().gameTime + 1e-5) {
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

// Time is counted in whole frames, so the last one may go past the end. A request to quit doesn't
// stop this loop, nor the one in runUntil.
void App::runFor(float gameSeconds) {
  const double end = gameClock().gameTime + double(gameSeconds);
  while (gameClock().gameTime + 1e-5 < end) frame();
}

// The condition is tested before the time limit: if it already holds, no frame runs, and if the
// last frame fulfils it, the result is still true.
bool App::runUntil(const std::function<bool()>& condition, float atMostRealSeconds) {
  const double end = gameClock().realTime + double(atMostRealSeconds);
  while (!condition()) {
    if (gameClock().realTime >= end) return false;
    frame();
  }
  return true;
}

void App::run() {
  while (!quitAsked) frame();
}

void quit() { quitAsked = true; }
// Clears the request as it reads it, so a second call returns false. Calling it while run is still
// to see the request would keep the game going.
bool takeQuit() { return std::exchange(quitAsked, false); }

}  // namespace engine

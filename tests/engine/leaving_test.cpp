#include "engine/device/leaving.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <csignal>

#include "engine/app/app.h"

using namespace engine;

namespace {

// A window that nobody sees, and a main thread that never comes to its next frame.
[[noreturn]] void stayBusy(void (*tellToLeave)()) {
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "dummy", SDL_HINT_OVERRIDE);
  const App app({.mode = RunMode::Window});
  leaving::watch(std::chrono::milliseconds(1));
  tellToLeave();
  for (;;) leaving::heed();
}

}  // namespace

TEST(LeavingDeathTest, NobodyWaitsForWhatIsUnderWay) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(stayBusy([] { std::raise(SIGTERM); }), testing::ExitedWithCode(0), "");
  EXPECT_EXIT(stayBusy([] {
                SDL_Event close{.type = SDL_QUIT};
                SDL_PushEvent(&close);
              }),
              testing::ExitedWithCode(0), "");
}

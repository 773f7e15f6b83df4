#include "engine/device/leaving.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <climits>
#include <csignal>
#include <thread>

#include "engine/app/app.h"
#include "engine/app/frame_watch.h"

using namespace engine;

namespace {

// A window that nobody sees, and a main thread that never comes to its next frame.
[[noreturn]] void stayBusy(void (*tellToLeave)()) {
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "dummy", SDL_HINT_OVERRIDE);
  const App app({.mode = RunMode::Window});
  leaving::watch(std::chrono::milliseconds(1));
  tellToLeave();
  frame_watch::begin({}, {.betweenLooks = std::chrono::milliseconds(1)});
  const frame_watch::Frame endless;
  for (volatile int i = 0;;) i = i + 1;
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

TEST(LeavingDeathTest, AFrameThatNeverEndsIsEndedWithANotice) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto watch = [](frame_watch::Patience patience) {
    patience.betweenLooks = std::chrono::milliseconds(1);
    frame_watch::setNotice("too long");
    frame_watch::begin(
        [](const std::string& notice) {
          std::fprintf(stderr, "%s\n", notice.c_str());
          std::_Exit(3);
        },
        patience);
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // between two frames nothing takes too long
  };
  EXPECT_EXIT(
      {
        watch({.work = std::chrono::milliseconds(20), .looks = INT_MAX});
        const frame_watch::Frame busy;
        for (volatile int i = 0;;) i = i + 1;
      },
      testing::ExitedWithCode(3), "too long");
  EXPECT_EXIT(
      {
        watch({.work = std::chrono::hours(1), .looks = 20});
        const frame_watch::Frame waiting;
        for (;;) pause();
      },
      testing::ExitedWithCode(3), "too long");
  EXPECT_EXIT(
      {
        watch({.work = std::chrono::hours(1), .looks = 20});
        const frame_watch::Frame waiting;
        const std::scoped_lock stoppedDisplay(leaving::display);
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        std::_Exit(0);
      },
      testing::ExitedWithCode(0), "");
}

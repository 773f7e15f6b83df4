#include <SDL2/SDL.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <climits>
#include <csignal>
#include <thread>

#include "engine/app/frame_watch.h"

using namespace engine;

TEST(FrameWatchDeathTest, AFrameThatNeverEndsIsEndedWithANotice) {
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
}

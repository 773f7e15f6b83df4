#include "tour/tour.h"

#include "engine/data/pack.h"
#include "game_test.h"

using namespace engine;

struct TourTest : GameTest, testing::WithParamInterface<std::pair<const char*, int>> {};

// Two days of a new player, from the first start through battles and home again; on the way nothing is to be complained
// of, neither in the log nor in what the pictures show.
TEST_P(TourTest, TheMainRoadIsOpen) {
  const auto [language, width] = GetParam();
  packContent(folders().content / "packages", folder.path / "offered");
  app.reset();
  EXPECT_TRUE((Tour{folder.path / "offered", folder.path / "pictures", language, width}.play()));
  EXPECT_EQ(log.all(), "");
}

// A suite each, so that they run side by side.
INSTANTIATE_TEST_SUITE_P(Korean, TourTest, testing::Values(std::pair("kor", 1280)));
INSTANTIATE_TEST_SUITE_P(English, TourTest, testing::Values(std::pair("eng", 1560)));
INSTANTIATE_TEST_SUITE_P(Spanish, TourTest, testing::Values(std::pair("spa", 1280)));
INSTANTIATE_TEST_SUITE_P(Chinese, TourTest, testing::Values(std::pair("chi", 1560)));

/*
 * Checks that pictures which may be drawn before they're asked for come out right and are drawn
 * just once.
 */
#include "engine/data/draw_ahead.h"

#include <gtest/gtest.h>

#include <atomic>
#include <optional>

using namespace engine;

TEST(DrawAhead, EachPictureIsDrawnOnce) {
  std::optional<DrawingAhead> ahead(std::in_place);
  std::atomic<int> drawn = 0;
  std::vector<std::function<PackedBitmap()>> pictures;
  for (int width = 1; width <= 200; ++width)
    pictures.push_back(drawnAhead([&drawn, width] { return ++drawn, Bitmap(width, 100); }));
  for (int width = 200; width > 100; --width) EXPECT_EQ(pictures[std::size_t(width - 1)]().width(), width);
  // Pictures not yet asked for must still come after the object that draws ahead is gone.
  ahead.reset();
  for (int width = 100; width > 0; --width) EXPECT_EQ(pictures[std::size_t(width - 1)]().width(), width);
  EXPECT_EQ(drawn, 200);
}

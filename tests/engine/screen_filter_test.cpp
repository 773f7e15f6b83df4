#include "engine/draw/screen_filter.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/app/app.h"
#include "engine/app/clock_source.h"
#include "engine/scene/world.h"
#include "engine/view/camera.h"

namespace engine {
namespace {

using Kind = ScreenFilter::Kind;

Bitmap stripes(int width, int height) {
  Bitmap picture(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) picture.set(x, y, x / 4 % 2 ? Color{1, 0, 0, 1} : Color{0, 0, 1, 1});
  return picture;
}

TEST(ScreenFilter, EveryKindChangesAndCoversThePicture) {
  ScreenFilters filters;
  for (int kind = 0; kind <= int(Kind::inkLines); ++kind)
    for (auto [width, height] : {std::pair{1, 1}, {3, 50}, {97, 91}}) {
      const Bitmap before = stripes(width, height);
      Bitmap picture = before;
      ScreenFilter filter{.kind = Kind(kind), .strength = 0};
      filters.apply(filter, picture);
      EXPECT_TRUE(std::ranges::equal(picture.pixels(), before.pixels()));
      filter.strength = 1;
      filters.apply(filter, picture);
      EXPECT_EQ(picture.width(), width);
      EXPECT_TRUE(std::ranges::all_of(picture.pixels(), [](Pixel p) { return p >> 24 >= 254; })) << kind;
      EXPECT_TRUE(width < 97 || !std::ranges::equal(picture.pixels(), before.pixels())) << kind;
    }
}

TEST(ScreenFilter, TintAndVignetteColors) {
  ScreenFilters filters;
  const auto filtered = [&](const ScreenFilter& filter) {
    Bitmap picture = stripes(96, 64);
    filters.apply(filter, picture);
    return picture;
  };
  EXPECT_EQ(filtered({.kind = Kind::tint, .color = {0, 1, 0, 1}}).at(5, 30), (Color{0, 1, 0, 1}));

  const Bitmap vignette = filtered({.kind = Kind::vignette, .color = {0, 1, 0, 1}});
  EXPECT_EQ(vignette.at(49, 32).g, 0);
  EXPECT_GT(vignette.at(0, 0).g, 0.9f);
}

// A filter must not replace the picture's memory: the Painter has a pointer to it from before the filter, and draws the
// interface there after it.
TEST(ScreenFilter, PictureKeepsItsMemory) {
  Bitmap picture(16, 16);
  const Pixel* const before = picture.pixels().data();
  ScreenFilters().apply({.kind = ScreenFilter::Kind::smear}, picture);
  EXPECT_EQ(picture.pixels().data(), before);
}

TEST(ScreenFilter, RainFallsEvenlyAfterMonths) {
  const App app;
  create("rain")->add<ScreenEffect>()->kind = Kind::rain;
  const auto nextPicture = [] {
    advanceClock(0.02f);
    Bitmap picture = stripes(97, 91);
    ScreenEffect::applyAll(picture);
    return picture;
  };
  setTimeScale(3e7f);
  advanceClock(1);  // by four months
  setTimeScale(1);
  const Bitmap before = nextPicture();
  EXPECT_FALSE(std::ranges::equal(nextPicture().pixels(), before.pixels()));
}

}  // namespace
}  // namespace engine

#include "engine/draw/packed_bitmap.h"

#include <gtest/gtest.h>

#include "engine/draw/bounded_cache.h"

using namespace engine;

TEST(PackedBitmap, RoundTripKeepsPixels) {
  Bitmap plain(300, 200, {1, 0, 0, 1}), mixed(7, 5), framed(40, 30);
  std::ranges::generate(mixed.edit(), [color = Pixel(0)]() mutable { return color += 0x01030507; });
  for (int y = 4; y < 26; ++y)
    for (int x = y % 5; x < 40 - y % 3; ++x) framed.set(x, y, {0, 1, 0, 1});
  for (const Bitmap& bitmap : {Bitmap(), plain, mixed, framed}) {
    SCOPED_TRACE(bitmap.width());
    const PackedBitmap packed = bitmap;
    EXPECT_EQ(packed.stamp(), bitmap.stamp());
    EXPECT_EQ(packed.empty(), bitmap.empty());
    const Bitmap back = packed.unpacked();
    EXPECT_EQ(back.width(), bitmap.width());
    EXPECT_TRUE(std::ranges::equal(back.pixels(), bitmap.pixels()));
    for (int i = 0; i < bitmap.width() * bitmap.height(); ++i)
      ASSERT_EQ(packed.pixel(i % bitmap.width(), i / bitmap.width()), bitmap.pixels()[std::size_t(i)]) << i;
  }
}

TEST(BoundedCache, KeepsShownEntriesAndDropsOthers) {
  BoundedCache<int, int> cache(20);
  int made = 0;
  const auto show = [&](int from, int to) {
    made = 0;
    ++framesBegun;
    for (int key = from; key < to; ++key) cache.get(key, [&] { return ++made; }, [](int) { return std::size_t(1); });
  };
  for (int picture = 0; picture < 5; ++picture) show(0, 50);
  EXPECT_EQ(made, 0) << "more than the bound";
  for (int picture = 0; picture < 5; ++picture) show(50, 70);
  EXPECT_EQ(made, 0);
  show(0, 50);
  EXPECT_EQ(made, 50);
}

/*
 * Pins the exact results of the seeded random numbers, the checksum and the curves. The generator
 * keeps one static seed that each draw moves on, so tests set it first and the order of draws
 * matters.
 */
#include "core/base/mathfx.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

namespace {

std::vector<int> draws(int count, int min, int max) {
  std::vector<int> numbers;
  while (int(numbers.size()) < count) numbers.push_back(Mathfx::Range(min, max));
  return numbers;
}

}  // namespace

// These numbers must never change, or replays of recorded battles would differ.
TEST(MathfxTest, RandomNumbersAreReproducible) {
  Mathfx::setSeed("");
  for (const float expected : {1.7881391e-06f, 0.00022530553f, 0.028164979f, 0.5206242f, 0.07802903f})
    EXPECT_EQ(Mathfx::random(), expected);
  Mathfx::setSeed("");
  // The same values as above, now scaled: 0.5206242 × 99 = 51.5, cut to 51, plus 1 is 52.
  EXPECT_EQ(draws(6, 1, 100), (std::vector{1, 1, 3, 52, 8, 75}));
  Mathfx::setSeed(10001);
  EXPECT_EQ(draws(6, 0, 10), (std::vector{4, 8, 6, 6, 2, 9}));
}

TEST(MathfxTest, SeedFromTextWrapsAround) {
  Mathfx::setSeed("abc");
  // Each character is shifted left by its index: 97 + 98 × 2 + 99 × 4 = 689.
  EXPECT_EQ(Mathfx::seed, 689);
  Mathfx::setSeed(std::string(25, '\0') + "@");  // bit 6, moved by 25, is the sign
  EXPECT_EQ(Mathfx::seed, std::int64_t(INT32_MIN));
  // The shift starts over after 32 characters, so "a" at index 32 counts as 97 again.
  Mathfx::setSeed(std::string(32, '\0') + "a");
  EXPECT_EQ(Mathfx::seed, 97);
  Mathfx::setSeed(-1);
  EXPECT_EQ(Mathfx::Range(0, 10), 0);
  EXPECT_EQ(Mathfx::seed, -120);
}

TEST(MathfxTest, RangeWithEmptyOrInvertedBounds) {
  Mathfx::setSeed(1);
  EXPECT_EQ(Mathfx::Range(5, 5), 5);
  // With inverted bounds the second one is still excluded, so 3, 4 and 5 are possible.
  for (const int number : draws(50, 5, 2)) EXPECT_TRUE(number > 2 && number <= 5);
  // The width of this range doesn't fit into an int. No particular result is expected.
  Mathfx::Range(INT32_MIN, INT32_MAX);
}

TEST(MathfxTest, ChecksumsCurvesAndShuffles) {
  // The standard check value of CRC-32.
  EXPECT_EQ(Mathfx::Get("123456789"), 0xCBF43926u);
  EXPECT_EQ(Mathfx::Get(""), 0u);
  // Adds 0.5 and cuts towards zero: -2.5 gives -2 and -0.6 gives 0. The last value gives 1 because
  // the sum is rounded to 1 as a float.
  const std::pair<float, int> rounded[] = {{2.5f, 3}, {-1.5f, -1}, {-2.5f, -2}, {-0.6f, 0}, {0.49999997f, 1}};
  for (const auto& [value, expected] : rounded) EXPECT_EQ(Mathfx::ROUND(value), expected);
  EXPECT_EQ(Mathfx::Lerp(1, 3, 2), 5);
  EXPECT_NEAR(Mathfx::Bound(1, 0.25f, 1, 2), -2, 1e-5);
  EXPECT_NEAR(Mathfx::Parabola(0.5f, 0, 3), 2, 1e-5);
  EXPECT_NEAR(Mathfx::easeOutExpo(2, 4, 1), 4, 0.01);

  std::vector<int> list{1, 2, 3, 4, 5};
  const std::int64_t before = Mathfx::seed;
  Mathfx::Shuffle(list);
  // A shuffle must not use up seeded numbers, or the draws after it would change.
  EXPECT_EQ(Mathfx::seed, before);
  std::ranges::sort(list);
  EXPECT_EQ(list, (std::vector{1, 2, 3, 4, 5}));
}

#include "engine/base/random.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>
#include <map>
#include <tuple>

using namespace engine;

TEST(Random, SameSeedGivesSameNumbers) {
  const auto draw = [] {
    seedRandom(7);
    return std::tuple(randomInt(0, 1000), randomFloat(), randomInSphere(), randomRotation());
  };
  EXPECT_EQ(draw(), draw());
}

TEST(Random, RangeIsCoveredEvenly) {
  seedRandom(1);
  std::array<int, 3> seen{};
  for (int i = 0; i < 3000; ++i) ++seen.at(std::size_t(randomInt(-1, 2) + 1));
  for (const int count : seen) EXPECT_NEAR(count, 1000, 150);

  EXPECT_EQ(randomInt(5, 5), 5);
  EXPECT_EQ(randomInt(5, 2), 5);
  constexpr int lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
  EXPECT_LT(randomInt(lowest, highest), highest);
  EXPECT_EQ(randomFloat(2, 2), 2);
}

TEST(Random, ShuffleIsUniform) {
  seedRandom(1);
  std::map<std::array<int, 3>, int> orders;
  for (int i = 0; i < 6000; ++i) {
    std::array<int, 3> cards{1, 2, 3};
    shuffle(cards);
    ++orders[cards];
  }
  EXPECT_EQ(orders.size(), 6u);
  for (const auto& [order, count] : orders) EXPECT_NEAR(count, 1000, 150);
}

TEST(Random, SphereAndRotationsAreCoveredEvenly) {
  seedRandom(1);
  Vec3 points(0), directions(0);
  for (int i = 0; i < 2000; ++i) {
    const Vec3 point = randomInSphere();
    EXPECT_LE(length(point), 1);
    points += point / 2000.f;
    directions += randomRotation() * axis::forward / 2000.f;
  }
  EXPECT_LT(length(points), 0.1);
  EXPECT_LT(length(directions), 0.1);
}

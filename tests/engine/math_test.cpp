#include "engine/base/math.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

TEST(Math, YawTurnsRightAndIsAppliedLast) {
  EXPECT_TRUE(nearlyEqual(fromEuler(0, 90, 0) * axis::forward, axis::right));
  EXPECT_TRUE(nearlyEqual(fromEuler(90, 0, 0) * axis::forward, -axis::up));
  // Pitch first, then yaw: a camera that looks down keeps its horizon level.
  EXPECT_NEAR((fromEuler(28, 35, 0) * axis::right).y, 0, 1e-6);
}

TEST(Math, EulerAnglesRoundTrip) {
  for (const Vec3& angles : {Vec3(28, 35, 0), Vec3(0, 270, 0), Vec3(330, 180, 20), Vec3(0, 0, 45), Vec3(90, 30, 0)}) {
    const Vec3 back = toEuler(fromEuler(angles));
    EXPECT_NEAR(back.x, angles.x, 0.05) << angles.x;
    EXPECT_NEAR(back.y, angles.y, 0.05) << angles.y;
    EXPECT_NEAR(std::fmod(back.z + 0.01f, 360.f), angles.z, 0.05) << angles.z;
  }
}

TEST(Math, ZeroVectorsAreHarmless) {
  EXPECT_EQ(normalized(Vec3(0)), Vec3(0));
  EXPECT_EQ(lookAlong(Vec3(0), fromEuler(0, 40, 0)), fromEuler(0, 40, 0));
  EXPECT_EQ(angleBetween(Vec3(0), axis::up), 0);
}

TEST(Math, TruncatesTowardZeroAndSaturates) {
  EXPECT_EQ(truncated(-1.9f), -1);
  EXPECT_EQ(truncated(1e20f), std::numeric_limits<int>::max());
  EXPECT_EQ(truncated(-1e20f), std::numeric_limits<int>::min());
  EXPECT_EQ(truncated(std::nanf("")), 0);
}

TEST(Math, ColoursFromText) {
  EXPECT_EQ(Color::parse("#E8833A"), Color::rgb(0xE8833A));
  EXPECT_EQ(Color::parse("#f00"), Color::rgb(0xFF0000));
  EXPECT_EQ(Color::parse("#00000000")->a, 0);
  EXPECT_EQ(Color::parse("ORANGE")->toHex(), "FFA500");
  for (const char* wrong : {"", "#", "#12345", "#GG0000", "nocolour"}) EXPECT_FALSE(Color::parse(wrong)) << wrong;
}

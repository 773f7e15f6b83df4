#include "modes/war_island/hub/fellowship_script.h"

#include "game_test.h"

namespace {
using FellowshipScriptTest = GameTest;
}

TEST_F(FellowshipScriptTest, LevelProgressIsInPercent) {
  content->add("fellowship", "1,100\n2,150\n3,150\n");
  ASSERT_TRUE(FellowshipScript::INIT());
  EXPECT_EQ(FellowshipScript::GetExpRatio(0, 0), 0);
  EXPECT_EQ(FellowshipScript::GetExpRatio(0, 99), 99);
  EXPECT_EQ(FellowshipScript::GetExpRatio(2, 325), 50);
  EXPECT_EQ(FellowshipScript::GetExpRatio(2, 400), 100);
  EXPECT_EQ(FellowshipScript::GetExpRatio(2, 90'000'000), 59'999'833);  // no overflow in the calculation
  EXPECT_EQ(FellowshipScript::GetExpRatio(3, 500), 0);                  // the highest level

  content->add("fellowship", "1,100\n1,150\n");
  EXPECT_FALSE(FellowshipScript::INIT());
}

#include "heroes/hero/hero_upgrade_script.h"

#include <climits>

#include "game_test.h"

namespace {
using HeroUpgradeScriptTest = GameTest;
}

TEST_F(HeroUpgradeScriptTest, PricesAreSumsOfSteps) {
  content->add("hero_upgrade", "100,5\r\n\n200,10,more\n200,15\n");
  ASSERT_TRUE(HeroUpgradeScript::INIT());
  EXPECT_EQ(HeroUpgradeScript::GOODS_FOR_RANK(1, 3), 400);
  EXPECT_EQ(HeroUpgradeScript::GOODS_FOR_TECH(0, 2), 15);
  EXPECT_EQ(HeroUpgradeScript::GOODS_FOR_RANK(2, 2), 0);
  EXPECT_EQ(HeroUpgradeScript::GOODS_FOR_TECH(2, 1), 0);
  // Steps that aren't in the table can't be bought.
  EXPECT_EQ(HeroUpgradeScript::GOODS_FOR_RANK(2, 4), INT_MAX);

  content->add("hero_upgrade", "100,5\n200,x\n");
  EXPECT_FALSE(HeroUpgradeScript::INIT());
  EXPECT_EQ(HeroUpgradeScript::GOODS_FOR_TECH(0, 1), INT_MAX);
}

/*
 * Checks that a chained reward sums amounts into one number each, while things with ids are kept
 * as one list entry per copy.
 */
#include "data/player/add_resource_data.h"

#include <gtest/gtest.h>

using Numbers = std::vector<int>;

TEST(RewardTest, AmountsAddUpAndIdsAccumulate) {
  AddResourceData reward;
  reward.AddGold(100).AddGold(-30).AddGold(Numbers{5, 0, -5}).AddChip(2).AddBall(Numbers{1, 2}).AddBallSuper(4);
  EXPECT_EQ(reward.gold, 70);
  EXPECT_EQ(reward.chip, 2);
  EXPECT_EQ(reward.ball, 3);
  EXPECT_EQ(reward.ballSuper, 4);
  // Ids below 1 and a count of 0 add nothing; duplicates stay, so 2001 appears three times.
  reward.AddMod(2001, 3).AddMod(0).AddMod(-1, 2).AddMod(2002, 0).AddItem({0, 7, -1, 7}).AddSkin(0).AddBanner(9);
  EXPECT_EQ(reward.mod, (Numbers{2001, 2001, 2001}));
  EXPECT_EQ(reward.item, (Numbers{7, 7}));
  EXPECT_TRUE(reward.skin.empty());
  EXPECT_EQ(reward.banner, Numbers{9});
  EXPECT_EQ(reward.AddHero(0).AddHero(5).AddHero(5).hero, (Numbers{5, 5}));
}

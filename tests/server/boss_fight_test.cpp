// BossFight adds up the damage that several players deal to one boss.
#include "server/community/boss_fight.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "server/dice.h"

// Three players strike at random and report their damage so far. `heard` counts every report in order; `late` only the
// last one of each player, in another order and twice.
TEST(BossFight, ReportOrderAndRepeatsDontMatter) {
  Dice dice(1);
  for (int round = 0; round < 100; ++round) {
    BossFight heard({10'000, 900, 700}), late = heard;
    std::vector<std::string> friends{"Ann", "Bob", "Cid"};
    std::map<std::string, BossFight::HitPoints> told;
    for (const std::string& one : friends) {
      for (BossFight* account : {&heard, &late}) account->begin(one);
      told[one] = {0, 0, 0};
    }
    for (int blow = dice.between(5, 50); blow > 0; --blow) {
      const std::string& one = friends[std::size_t(dice.between(0, 2))];
      told[one][std::size_t(dice.between(0, 2))] += dice.between(1, 200);
      heard.setDamage(one, told[one]);
      heard.count(one);
    }
    std::rotate(friends.begin(), friends.begin() + dice.between(0, 2), friends.end());
    for (int again = 0; again < 2; ++again)
      for (const std::string& one : friends) {
        late.setDamage(one, told[one]);
        late.count(one);
      }
    EXPECT_EQ(heard.left(), late.left());
    EXPECT_EQ(heard.deeds(), late.deeds());

    double done = 0;
    for (const auto& [who, deed] : heard.deeds()) done += deed;
    EXPECT_NEAR(done, std::max(done, 1.0) - heard.left().front() / 10'000.0, 2e-4) << "it is what is gone";
  }
}

TEST(BossFight, PartHealsUntilItFalls) {
  BossFight boss({1000, 100});
  boss.begin("Ann");
  for (const auto& [damage, left] : {std::pair{80, 20}, {50, 50}, {100, 0}, {70, 0}}) {
    boss.setDamage("Ann", {0, damage});
    boss.count("Ann");
    EXPECT_EQ(boss.left()[1], left);
  }
}

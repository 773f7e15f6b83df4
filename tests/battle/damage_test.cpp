// All figures here are worked out by hand.
#include "battle/numbers/damage.h"

#include <gtest/gtest.h>

#include "data/tables/stage_unit_script.h"

using namespace damage;

namespace {

// Throws what it was given, and complains about a roll that isn't asked for in that order.
struct LoadedDice : Dice {
  explicit LoadedDice(std::vector<int> numbers) : rolls(std::move(numbers)) {}
  ~LoadedDice() override { EXPECT_EQ(thrown, rolls.size()); }

  int whole(int least, int end) override { return next(least, end - 1); }
  float between(float least, float most) override { return float(next(int(least), int(most))); }

  int next(int least, int most) {
    const int roll = thrown < rolls.size() ? rolls[thrown] : -1;
    ++thrown;
    EXPECT_TRUE(least <= roll && roll <= most) << roll << " for one from " << least << " to " << most;
    return roll;
  }

  std::vector<int> rolls;
  std::size_t thrown = 0;
};

constexpr int even = 2, plain = 99;  // rolls: no spread, and nothing critical
constexpr Strike attack{.attackDamage = 100};

}  // namespace

TEST(DamageTest, ABlowFollowsFromTheTwoAndTheSkill) {
  constexpr auto MAN = Unit::SEX::MAN, WOMAN = Unit::SEX::WOMAN;
  constexpr Strike skill{.attackDamage = 100, .skillDamage = 400, .isSkill = true};
  constexpr Strike fixed{.attackDamage = 100, .skillDamage = 400, .isSkill = true, .isFixed = true};
  const struct {
    Fighter attacker, defender;
    Strike with;
    int damage;
  } cases[] = {
      {{.attack = 1003}, {}, attack, 1103},
      {{.attack = 1003}, {.defence = 80}, attack, 882},         // a fifth off
      {{.attack = 1003, .attackSpeed = 30}, {}, attack, 1519},  // 1003 × 1.415 + 100
      {{.attack = 1003}, {}, {.attackDamage = 100, .share = 1.5f}, 1153},
      {{.attack = 1003, .rank = 25}, {}, attack, 1203},
      {{.attack = 1003, .rank = 25}, {}, skill, 2853},  // 1203 + 400 × 4.125
      {{.attack = 1003, .normalRate = 50, .skillRate = 100}, {}, attack, 1654},
      {{.attack = 1003, .normalRate = 50, .skillRate = 100}, {}, skill, 3006},
      {{.attack = 1003, .skillRate = 100}, {.takenRate = -25}, skill, 2254},
      {{.attack = 1003, .skillRate = 100}, {.takenRate = -25}, fixed, 1503},
      {{.attack = 1003, .hateManRate = 100, .hateWomanRate = 50}, {}, attack, 1103},
      {{.attack = 1003, .hateManRate = 100, .hateWomanRate = 50}, {.sex = MAN}, attack, 2206},
      {{.attack = 1003, .hateManRate = 100, .hateWomanRate = 50}, {.sex = WOMAN}, attack, 1654},
      {{.attack = 1003, .unusualConditionRate = 50.9f}, {}, attack, 1103},
      {{.attack = 1003, .unusualConditionRate = 50.9f}, {.isUnusualCondition = true}, attack, 1654},
      {{.attack = 1003, .findsWeakness = true}, {}, attack, 2206},
      {{.attack = 1003, .modeFactor = 0.15f, .focusFactor = 1.5f}, {}, attack, 248},
  };
  for (const auto& one : cases) {
    LoadedDice dice({even, plain});
    EXPECT_EQ(strike(one.attacker, one.defender, one.with, dice).damage, one.damage) << "case " << &one - cases;
  }
}

TEST(DamageTest, LuckSpreadsABlowMakesItCriticalAddsToItAndDecidesASmallOne) {
  const struct {
    Fighter attacker;
    std::vector<int> rolls;
    int damage;
    bool isCritical = false;
  } cases[] = {
      {{.attack = 1003}, {0, plain}, 1036},
      {{.attack = 1003}, {1, plain}, 1069},
      {{.attack = 1003}, {3, plain}, 1136},
      {{.attack = 1003}, {4, plain}, 1169},
      {{.attack = 1003, .criticalChance = 20, .criticalRate = 50}, {even, 19}, 1654, true},
      {{.attack = 1003, .criticalChance = 20, .criticalRate = 50}, {even, 20}, 1103},
      {{.attack = 1003, .mostAdded = 200}, {even, plain, 150}, 1253},
      {{.attack = 1003, .mostAdded = 1}, {even, plain}, 1104},
      {{.attack = -50}, {even, plain}, 50},
      {{.attack = -51}, {even, plain, 1}, 1},
      {{.attack = -51}, {even, plain, 50}, 50},
      {{.attack = -51, .modeFactor = 0.15f}, {even, plain, 3}, 1},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    LoadedDice dice(one.rolls);
    const Blow blow = strike(one.attacker, {}, attack, dice);
    EXPECT_EQ(std::pair(blow.damage, blow.isCritical), std::pair(one.damage, one.isCritical));
  }
}

TEST(DamageTest, EachPointOfDefenceKeepsOffLessThanTheOneBefore) {
  for (const auto& [defence, percent] :
       {std::pair{-50, 0.f}, {80, 20}, {200, 29.996f}, {500, 37.496f}, {1000, 42.496f}, {7400, 85}})
    EXPECT_NEAR(reduction(defence), percent, 0.001f);
}

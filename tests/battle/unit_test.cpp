#include "data/tables/unit.h"

#include <gtest/gtest.h>

#include <string>

#include "data/tables/buff_kind.h"

namespace {

using Kind = Unit::KIND;
using Resistance = Unit::RESISTANCE;
using Buff = Unit::BUFF_KIND;

// Returns the numbers of the kinds for which the predicate is true.
std::string kinds(bool (*holds)(Kind)) {
  std::string text;
  for (int kind = 0; kind <= 12; ++kind)
    if (holds(Kind(kind))) text += std::to_string(kind) + " ";
  return text;
}

}  // namespace

TEST(UnitTest, KindPredicates) {
  EXPECT_EQ(kinds(Unit::isAttackableKind), "2 3 4 6 8 9 ");
  EXPECT_EQ(kinds(Unit::isMobKind), "2 3 4 8 ");
  EXPECT_EQ(kinds(Unit::isMovableKind), "0 1 2 3 4 7 8 10 11 12 ");
  EXPECT_EQ(kinds(Unit::isObject), "5 6 11 ");
  EXPECT_EQ(kinds(Unit::isObjectDestroyKind), "6 9 ");
  EXPECT_EQ(kinds(Unit::hasSkill3And4), "1 3 4 8 ");
  EXPECT_EQ(kinds(Unit::isLowUnit), "2 6 7 9 ");
  EXPECT_EQ(kinds(Unit::isChainAttackTarget), "1 3 4 8 10 ");
  EXPECT_EQ(kinds(Unit::isHeroDirectionKind), "1 10 ");
}

TEST(UnitTest, ResistanceCoversOneBuffKind) {
  EXPECT_TRUE(Unit::IsResistanceBuff(Resistance::STUN, Buff::BUFF_STUN));
  EXPECT_FALSE(Unit::IsResistanceBuff(Resistance::STUN, Buff::BUFF_FEAR));
  EXPECT_TRUE(Unit::IsResistanceBuff(Resistance::KNOCK_BACK, Buff::BUFF_KNOCK_BACK));
  EXPECT_FALSE(Unit::IsResistanceBuff(Resistance::NONE, Buff::NONE));
}

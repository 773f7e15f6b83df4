#include "engine/base/collate.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

using namespace engine;

TEST(Collate, OrdersNamesLikeADictionary) {
  const std::vector<std::string> inOrder{"",      "10",  "Álamo", "alamos", "Corvin", "corvin", "corvina",
                                         "Étude", "fox", "Ñandú", "Oda",    "가",     "나"};
  std::vector<std::string> names(inOrder.rbegin(), inOrder.rend());
  std::ranges::sort(names, sortsBefore);
  EXPECT_EQ(names, inOrder);
}

#include "engine/base/parallel.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <vector>

namespace engine {
namespace {

TEST(ParallelTest, CallsEachNumberOnceAndRethrows) {
  for (const int count : {0, 1, 3, 1000}) {
    std::vector<int> calls(std::size_t(count), 0);
    inParallel(count, [&calls](int i) { ++calls[std::size_t(i)]; });
    EXPECT_EQ(calls, std::vector<int>(std::size_t(count), 1));
  }
  int last = 0;
  EXPECT_THROW(inParallel(8,
                          [](int i) {
                            if (i == 5) throw std::runtime_error("five");
                          }),
               std::runtime_error);
  inParallel(1, [&last](int) { last = 1; });
  EXPECT_EQ(last, 1);
}

}  // namespace
}  // namespace engine

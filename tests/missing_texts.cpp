// Lets a test fail if it requests a text that doesn't exist, unless it has a TextsMayBeMissing.
#include <gtest/gtest.h>

#include <set>
#include <string>

#include "core/tables/missing_text.h"

namespace {

class MissingTexts : public testing::EmptyTestEventListener {
  static inline std::set<std::string> told_;  // keys reported in this test

  void OnTestStart(const testing::TestInfo&) override {
    told_.clear();
    whenTextIsMissing = [](std::string_view key) {
      if (told_.emplace(key).second) ADD_FAILURE() << "there is no text " << key;
    };
  }
};

const bool listens = (testing::UnitTest::GetInstance()->listeners().Append(new MissingTexts), true);

}  // namespace

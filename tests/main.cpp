// Runs the tests. A failed ASSERT ends its test, also if it stands in a helper: GoogleTest alone would only leave the
// helper, and the test would go on without what it needs. In destructors and on a test's own threads, use EXPECT:
// there, a failed ASSERT ends the whole process.
#include <gtest/gtest.h>

namespace {

struct TestEnder : testing::EmptyTestEventListener {
  void OnTestPartResult(const testing::TestPartResult& result) override {
    // A fatal failure without a file name is another exception that GoogleTest has caught: the test has ended already.
    if (result.type() == testing::TestPartResult::kFatalFailure && result.file_name())
      throw testing::AssertionException(result);
  }
};

}  // namespace

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new TestEnder);  // last, as it keeps failures from later ones
  return RUN_ALL_TESTS();
}

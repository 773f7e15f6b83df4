#include "tour/random_input.h"

#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "screen_test.h"

using namespace engine;

namespace {

struct RandomInputTest : ScreenTest {
  RandomInputTest() {
    game->dice = Dice(1);
    seedRandom(1);
  }
  ~RandomInputTest() override { stopServer(); }  // first, as the server reads the driver's calendar

  TourDriver player{*app, *game, "eng"};
  // Excludes features with sockets, which depend on real time; the languages, which need the patch server; and the
  // button that resets the account.
  RandomInput random{player, 1, {"Chat", "Clan", "Conquest", "Language", "ResetButton"}};
};

TEST_F(RandomInputTest, FindsNoFaultsWithAdvancedAccount) {
  enterLobby(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(3) +
             prepared::stocked(2));
  EXPECT_TRUE(random.play(250));
  EXPECT_EQ(random.report(), "");
  EXPECT_GT(random.tried().size(), 40u);
}

TEST_F(RandomInputTest, ReportsWarningsAndDeadEnds) {
  logWarning("a blot");
  EXPECT_FALSE(random.play(1));  // in an empty scene
  EXPECT_THAT(random.report(), testing::AllOf(testing::HasSubstr("a blot"), testing::HasSubstr("no way out")));
  expectInLog("a blot");
}

}  // namespace

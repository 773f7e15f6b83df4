#include "tools/tour/hand.h"

#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "screen_test.h"

using namespace engine;

namespace {

struct HandTest : ScreenTest {
  HandTest() {
    game->dice = Dice(1);
    seedRandom(1);
  }
  ~HandTest() override { stopServer(); }  // it reads the traveller's calendar

  Traveller player{*app, game.get(), "eng", folder.path};
  // What comes over a socket comes by the real clock, and a new language needs the patch server.
  Hand hand{player, 1, {"Chat", "Clan", "Conquest", "Language", "ResetButton"}};
};

TEST_F(HandTest, FindsNothingWrongWithAGrownAccount) {
  enterLobby(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(3) +
             prepared::stocked(2));
  EXPECT_TRUE(hand.play(250));
  EXPECT_EQ(hand.report(), "");
  EXPECT_GT(hand.tried().size(), 40u);
}

TEST_F(HandTest, TellsOfWarningsAndOfAScreenWithoutAWayOut) {
  logWarning("a blot");
  EXPECT_FALSE(hand.play(1));  // in an empty scene
  EXPECT_THAT(hand.report(), testing::AllOf(testing::HasSubstr("a blot"), testing::HasSubstr("no way out")));
  expectInLog("a blot");
}

}  // namespace

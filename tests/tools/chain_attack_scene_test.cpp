// Tests the developer scene that plays the cut-scene of a chain attack.
#include "battle/chain/cinema_play.h"
#include "engine/motion/clip_player.h"
#include "tool_test.h"

using namespace engine;

namespace {

struct ChainAttackSceneTest : ToolTest {
  void SetUp() override {
    open("ChainAttackTest");
    cinema = findFirst<CinemaPlay>();
  }
  // Gives the scene up to 20 seconds to end. The log covers the whole test so far, so a warning
  // from an earlier run fails here too.
  void playToTheEnd() {
    EXPECT_TRUE(app->runUntil([this] { return cinema->IsEnd(); }, 20));
    EXPECT_EQ(log.all(), "");
  }

  Ref<CinemaPlay> cinema;
};

TEST_F(ChainAttackSceneTest, CutSceneShowsItemsAndRepeats) {
  const GameObject first = cinema->GetActor(1);
  // Items hang from the hand bones as children; one in either hand is enough.
  EXPECT_GT(first->findByName("Bip001 L Hand")->childCount() + first->findByName("Bip001 R Hand")->childCount(), 0);
  EXPECT_TRUE(app->runUntil([&first] { return first->get<ClipPlayer>()->isPlaying("chain"); }, 3));
  playToTheEnd();
  go("Again");
  // The restart has to clear the end, or the next wait would succeed at once.
  EXPECT_FALSE(cinema->IsEnd());
  playToTheEnd();
}

TEST_F(ChainAttackSceneTest, CutSceneWorksWithOneAttacker) {
  // Leaves actor 1 alone, so the restarted scene has to do without the partners.
  for (const int absent : {2, 3}) destroy(cinema->GetActor(absent));
  go("Again");
  playToTheEnd();
}

}  // namespace

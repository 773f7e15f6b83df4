// What the player can do while the reply to a request is pending.
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/player/user_data.h"
#include "engine/scene/world.h"
#include "screen_test.h"
#include "server/play_test.h"
#include "tour/account_differences.h"
#include "tour/unreliable_network.h"

using namespace engine;

struct SlowNetworkTest : ScreenTest {
  void expectNoDifferences() {
    for (const std::string& difference : accountDifferences(*game)) ADD_FAILURE() << difference;
  }
};

TEST_F(SlowNetworkTest, PendingRequestBlocksButtons) {
  enterLobby(prepared::rich() + prepared::stagesCompleted(8) + prepared::owning(Goods().AddMod(101, 8)));
  go("Menu/Research");
  go("Goal101/InfoButton");
  const SlowNetwork line(3);
  EXPECT_EQ(press("Goal101/ResearchButton"), "");
  app->runFor(2.5f);
  for (const char* button : {"Goal101/ResearchButton", "BackButton"}) EXPECT_NE(press(button), "");
  back(0.1f);
  EXPECT_TRUE(isShown("Goal101"));
  wait(3);
  EXPECT_EQ(PlayerState::count(stored().mod_info, 201), 1);
  expectNoDifferences();
}

TEST_F(SlowNetworkTest, ReplyAfterSceneChangeIsApplied) {
  enterLobby(prepared::rich() + prepared::heroesAt(20, 20) + prepared::owning(Goods().AddMod(202).AddSkin(4)));
  {
    const SlowNetwork line(1);
    HeroData::GET(1)->RequestEquipMod(0, 202, [](bool) {});
    HeroEquipSkin::Request(1, 4, {});
  }
  openLobby();
  wait(2);
  EXPECT_EQ(HeroData::GET(1)->ModID[0], 202);
  EXPECT_EQ(HeroData::GET(1)->GetSkinID(), 4);
  expectNoDifferences();
}

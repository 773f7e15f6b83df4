#include "lobby/ui_view_manager.h"
#include "screen_test.h"

using namespace engine;

namespace {

using ViewsTest = ScreenTest;

// Those that are left out need a clan, a party or the tutorial, and have tests of their own.
TEST_F(ViewsTest, EachOpensWithoutBeingToldWhatToShowAndLeadsBack) {
  enterLobby();
  for (const View view : {View::book, View::league, View::message, View::world, View::hero, View::item,
                          View::relayStation, View::research, View::mod, View::mission, View::WarIsland, View::question,
                          View::clan_guest, View::weekly_reward}) {
    SCOPED_TRACE(nameOf(view));
    UIViewManager::Instance()->PushView(view);
    wait(1);
    EXPECT_EQ(UIViewManager::Instance()->NowView(), view);
    for (int step = 0; step < 2 && !UIViewManager::Instance()->IsMain(); ++step) go("TopPanel/BackButton", 1);
    ASSERT_TRUE(UIViewManager::Instance()->IsMain());
  }
}

}  // namespace

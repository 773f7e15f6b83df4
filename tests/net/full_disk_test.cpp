// What a player sees while the server's disk is full.
#include "community/clan/clan_requests.h"
#include "core/tables/lang.h"
#include "engine/ui/button.h"
#include "lobby/ui_view_manager.h"
#include "login/account_requests.h"
#include "modes/campaign/league/league_requests.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "refusing_disk.h"
#include "rules/errors.h"
#include "screen_test.h"
#include "server/calendar.h"
#include "server/play_test.h"

using namespace engine;

namespace {

// Makes the server's disk refuse to save and checks what the player is told, what stays stored and
// how the game goes on. Battle reports are sent again when the player closes the message, until
// one is saved. Other requests fail once, and the player has to repeat them. Merely opening
// screens must work without a message. The tests prepare their accounts while the disk still works
// and then switch it with refuseAll and obey.
struct FullDiskTest : WithDisk, ScreenTest {
  // Expects one message box, which says that the server can't save, and presses its button.
  void readWhy(const std::function<void()>& meanwhile = [] {}) {
    ASSERT_TRUE(app->runUntil([] { return bool(findFirst<PopupMessage>()); }));
    const Ref<PopupMessage> box = findFirst<PopupMessage>();
    EXPECT_EQ(box->Desc->text(), Lang::ERROR_MSG(int(Error::CannotSave)));
    look("cannot-save");
    // Runs while the box is still open, so a caller can change the disk before the button triggers
    // the next attempt.
    meanwhile();
    EXPECT_EQ(press("OkButton"), "");
    // Waits for this very box to go, since another one may open right after it.
    ASSERT_TRUE(app->runUntil([&] { return !box; }));
  }

  template <class End, class... Arguments>
  void reportOnFullDisk(const Log& battle, const Arguments&... arguments) {
    SCOPED_TRACE(HttpAgent::NAME<End>());
    UIDataManager::Instance()->battleLog = battle.text;
    const std::string before = storedText();
    std::vector<bool> heard;
    disk.refuseAll();
    End::Request(arguments..., [&](const End& reply) { heard.push_back(reply.IsSucceed()); });
    // The repeated requests must carry the log from the time of the first attempt, even if the
    // shared one has changed since.
    UIDataManager::Instance()->battleLog = "another's";
    // The first attempt and the first repetition both fail. While the second box is open nothing
    // is stored and the caller has heard nothing. Then the disk obeys, and closing the box sends
    // the third attempt, which succeeds.
    readWhy();
    readWhy([&] {
      EXPECT_EQ(storedText(), before);
      EXPECT_TRUE(heard.empty());
      disk.obey();
    });
    awaitReplies();
    // The caller hears of one success and never of the failures.
    EXPECT_EQ(heard, std::vector{true});
    EXPECT_NE(storedText(), before);
  }
};

}  // namespace

TEST_F(FullDiskTest, BattleReportIsRepeatedUntilSaved) {
  enterLobby();
  const Log won = Log::ofFiveHeroes().beat(101, 3);
  ask<StageStart>(1);
  reportOnFullDisk<StageEnd>(Log(won).end(0));
  ask<LeagueStart>(0);
  reportOnFullDisk<LeagueEnd>(Log::ofFiveHeroes().end(1));
  ask<FriendlyStart>("Doodle");
  reportOnFullDisk<FriendlyEnd>(Log::ofFiveHeroes().end(1));
  ask<SummonInit>(1);
  ask<SummonStart>(UserRecord::Instance()->SummonID, 0);
  reportOnFullDisk<SummonEnd>(Log::ofFiveHeroes().end(1));
  ask<DefenceStart>(0, 0);
  reportOnFullDisk<DefenceEnd>(Log::ofFiveHeroes().end(0), "1");
  // The report was sent three times but counts as one win.
  EXPECT_EQ(stored().record_info.TotalWorldWin, 1);
  EXPECT_EQ(stored().record_info.TotalLeagueWin, 1);
  expectInLog("the server can't save");
}

TEST_F(FullDiskTest, FailedRequestCanBeRepeated) {
  enterLobby(prepared::rich() + prepared::stagesCompleted(8) + prepared::owning(Goods().AddMod(101, 8)));
  go("Menu/Research");
  go("Goal101/InfoButton");
  const std::string before = storedText();
  disk.refuseAll();
  // Each press leads to one failure and one message, and leaves the account as it was. The third
  // press works and yields a single mod 201, so the failed attempts left nothing behind.
  for (int i = 0; i < 2; ++i) {
    go("Goal101/ResearchButton");
    readWhy();
    EXPECT_EQ(storedText(), before);
  }
  disk.obey();
  go("Goal101/ResearchButton");
  EXPECT_EQ(PlayerState::count(stored().mod_info, 201), 1);
  expectInLog("the server can't save");
}

TEST_F(FullDiskTest, ScreensCanBeRead) {
  const Preparation preparation = prepared::rich() + prepared::stagesCompleted(8);
  enterLobby(preparation);
  // The clan has to be founded while the disk still works, because founding is saved and clan_main
  // needs a membership.
  ask<ClanCreate>("Readers", true);
  disk.refuseAll();
  for (const View view : {View::book, View::league, View::message, View::world, View::hero, View::item,
                          View::relayStation, View::research, View::mod, View::mission, View::WarIsland,
                          View::clan_main, View::question, View::weekly_reward}) {
    UIViewManager::Instance()->GoView(view, "");
    // Gives the screen time to send its requests and show a possible error before the box is
    // checked.
    wait(1.5f);
    EXPECT_EQ(takeBoxText(), "") << int(view);
  }
}

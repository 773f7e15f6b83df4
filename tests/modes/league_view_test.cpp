#include "modes/campaign/league/league_view.h"

#include "data/player/hero_info.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/mod_script.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/league/league_analysis.h"
#include "modes/campaign/league/league_requests.h"
#include "rewards/popup_reward.h"
#include "screen_test.h"
#include "server/account.h"
#include "tour/unreliable_network.h"

using namespace engine;

namespace {

Preparation inLeague(int points, int boxes = 0) {
  return [=](Account& account) { account.league = {.points = points, .boxes = boxes}; };
}

struct LeagueViewTest : ScreenTest {
  void open(const Preparation& preparation) {
    enterLobby(preparation);
    go("Against others/League");
    wait();
  }
  static LeagueView& view() { return *findFirst<LeagueView>(); }
};

}  // namespace

TEST_F(LeagueViewTest, RankingOpensPodiumAndHidesZeroPoints) {
  prepareAccount("Ada", inLeague(5000) + prepared::lineup({1, 0, 2}));
  game->rivals.resize(50);  // fewer than the ranking can list
  open(inLeague(0));
  EXPECT_TRUE(view().MyRankText->text().starts_with("--"));
  EXPECT_EQ(view().RankTextForTop[0]->text(), "Ada");
  LeagueMain withGaps;
  withGaps.rank = {1, 2, 3, 4, 5};
  view().UpdateLeaguMain(withGaps);
  EXPECT_EQ(view().RankTextForTop[0]->text(), "?");

  go("RankListButton");
  go("RulesButton");
  go("RankListButton");
  EXPECT_TRUE(view().RankList->active()) << "too soon to ask again";
  const auto hasPoints = [](const Account* player) { return player->league.points > 0; };
  EXPECT_EQ(view().RankList->getInChildren<List>()->rowCount(), std::ranges::count_if(game->players(), hasPoints));
  go("Row 0");
  EXPECT_TRUE(view().Platform->active()) << "also a line-up with gaps";
  EXPECT_EQ(textAt("Podium/PointText"), "5,000 pts");
}

TEST_F(LeagueViewTest, AnalysisIsPaidOnceAndStored) {
  prepareAccount("Ada", inLeague(5000));
  open([](Account& account) { account.gold = 2500; });
  go("AnalysisButton");
  EXPECT_EQ(takeBoxText(), "First choose another player to analyse.");
  setLocalOffset(std::chrono::days(1));

  go("Top1"), go("AnalysisButton"), go("YesButton"), go("Top1");
  EXPECT_TRUE(view().Analysis->active()) << "this player is shown already";
  EXPECT_TRUE(view().AnalysisText->text().starts_with("<color=#E29D3BFF>Ada's heroes</color>\n\n#1 Maren [Rank 3]"));
  EXPECT_NE(view().AnalysisText->text().find("50% more damage to one of them\n- Nettle"), std::string::npos);
  RecordManager::Instance()->loginComplete();  // reads the file
  go("Report/Scroll/Content"), go("AnalysisButton"), go("YesButton");
  const std::string today = format("<color=grey>({0:yyyy.MM.dd}", Date::localNow());
  EXPECT_NE(view().AnalysisText->text().find(today), std::string::npos);
  setLocalOffset({});
  EXPECT_EQ(stored().gold, 1500);

  go("Report/Scroll/Content"), go("AnalysisButton"), go("NoButton"), go("YesButton");
  EXPECT_EQ(stored().gold, 500);

  const std::string odd = analysisText("<size=99>", {{.id = 777, .i = 777, .m0 = 7777, .m4 = 101}}, "");
  EXPECT_NE(odd.find("#1 ? [Rank 0] [Tech 0]\n- " + ModScript::GET(101)->GetNameWithColor() + "\n\n"),
            std::string::npos);
  EXPECT_EQ(odd.find("<size=99>"), std::string::npos);
  EXPECT_EQ(odd.find("50% more damage"), std::string::npos) << "nobody does that to them";
}

TEST_F(LeagueViewTest, BoxesOpenInTurn) {
  open(inLeague(50, 2));
  go("Boxs/Box", 1);
  wait(5);
  EXPECT_EQ(view().BoxText->text(), "<color=ORANGE>1</color>/99");
  go("ReOpen", 1);
  wait(5);
  EXPECT_EQ(storedAccount().league.boxes, 0);
  go("ReOpen", 1.5f);  // the last box is open, so the button only closes the popup
  go("Boxs/Box", 1);
  EXPECT_FALSE(findFirst<PopupReward>());
}

TEST_F(LeagueViewTest, SlowRequestsAreSentOnce) {
  open(inLeague(50, 1));
  const SlowNetwork line(2);
  const auto pressTwice = [this](const char* button) {
    ASSERT_EQ(press(button), "");
    app->runFor(2.1f);  // longer than the opening of a box blocks presses
    EXPECT_NE(press(button), "") << button;
  };
  pressTwice("Boxs/Box");
  wait(5), back(1.5f);
  pressTwice("BattleButton");
}

TEST_F(LeagueViewTest, NewWeekPaysAndReducesPoints) {
  open(inLeague(100));
  setWallClock([later = Date::utcNow() + std::chrono::days(7)] { return later; });
  logIn();
  EXPECT_EQ(storedAccount().league.points, 80);
  logIn();
  EXPECT_EQ(storedAccount().league.points, 80);
  setWallClock({});
}

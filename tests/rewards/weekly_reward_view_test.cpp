#include "rewards/weekly/weekly_reward_view.h"

#include "core/base/file_in_output.h"
#include "data/records/record_data.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "lobby/ui_view_manager.h"
#include "lobby/user_banner.h"
#include "rewards/weekly/podium.h"
#include "rewards/weekly/weekly_reward_lists.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rules/errors.h"
#include "screen_test.h"
#include "server/account.h"
#include "server/seasons.h"
#include "test_clock.h"
#include "tour/unreliable_network.h"
#include "tutorial/talk_event.h"

using namespace engine;

namespace {

constexpr int worldWins = 201;

struct WeeklyRewardViewTest : ScreenTest {
  TestClock now{Date(2026, 6, 10, 12)};

  void enterWithWins(int wins) {
    enterLobby();
    Preparation([wins](PlayerState& account) { account.record_info.TotalWorldWin += wins; }).applyAt(*game, "Rowan");
  }
  static std::string speechFile() { return "WeeklyReward" + RecordData::getUserCode() + ".json"; }
  static void silenceAnn() {
    FileInOutput::writeStringToFile(R"({"IDList":[101,102,201,301,302,401,501]})", speechFile());
  }
  void open(const std::string& data = "") {
    UIViewManager::Instance()->PushView(View::weekly_reward, data);
    wait(1);
    wait(1);
  }
  static WeeklyRewardView& view() { return *findFirst<WeeklyRewardView>(); }
  static bool boardSays(const std::string& text) { return view().BoardText->text().find(text) != std::string::npos; }
  std::string leaderOf(int id) {
    return rankingOf(*game, storedAccount(), Period::week, seasonNow(Period::week), id).top(1).front().player->nickname;
  }
};

TEST_F(WeeklyRewardViewTest, PlayerOutsideListHasOwnRow) {
  enterWithWins(1);
  silenceAnn();
  open(WeeklyRewardView::BuildInitData(0, 0, 0));
  EXPECT_TRUE(boardSays("Pathfinder (outside the top 100)"));
  EXPECT_FALSE(isShown("MyRank") || view().RewardButton->interactable());
  go("NextKind", 1.2f);
  EXPECT_FALSE(isShown("Desk/Board"));
  EXPECT_EQ(view().podium->Banner->userText->text(), leaderOf(worldWins));
  go("MyRank");
  EXPECT_EQ(view().podium->Banner->userText->text() + view().podium->PointText->text(), "Rowan1");

  go("Boards/Help");
  EXPECT_TRUE(boardSays("11 to 100: 50,000 gold, 500 chips"));
  go("Boards/Help");
  EXPECT_FALSE(isShown("Desk/Board"));
  go("podium", 1);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::book);
  back(1.5f);
  EXPECT_EQ(view().podium->Banner->userText->text(), leaderOf(worldWins)) << "of the ranking that was left";
}

TEST_F(WeeklyRewardViewTest, RewardIsClaimedOnce) {
  enterWithWins(1000);
  silenceAnn();
  now = now + std::chrono::days(7);
  HttpAgent::INIT_TIME_CHECK();
  WeeklyRewardTopUser::Request({}, {});
  ask<WeeklyRewardAwardList>();
  const int gold = stored().gold;
  open(WeeklyRewardView::BuildInitData(0, 0, 0));
  EXPECT_TRUE(boardSays("Pathfinder " + placeText(1)) && boardSays("500,000"));
  go("NextKind", 1.2f);
  EXPECT_EQ(view().podium->Banner->userText->text(), leaderOf(worldWins)) << "of the new week";
  go("RewardButton");
  EXPECT_EQ(UserData::Instance()->Gold, gold + 500'000);
  EXPECT_FALSE(view().RewardButton->interactable());

  UserData::Instance()->monthly_reward = true;
  back();
  open();
  go("Choice/Sort");
  EXPECT_TRUE(view().RewardButton->interactable());
}

TEST_F(WeeklyRewardViewTest, SharedFirstPlaceKeepsBoardOpen) {
  const Preparation wins([](PlayerState& account) { account.record_info.TotalWorldWin += 1000; });
  logIn("Bea");
  HttpAgent::SESSION.clear();
  enterLobby();
  for (const char* winner : {"Rowan", "Bea"}) prepareAccount(winner, wins);
  silenceAnn();
  open(WeeklyRewardView::BuildInitData(0, WeeklyRewardScript::WORLD, worldWins));
  const auto places = rankingOf(*game, storedAccount(), Period::week, seasonNow(Period::week), worldWins).top(2);
  ASSERT_EQ(places.back().place, 1);
  EXPECT_TRUE(boardSays(placeText(1)));
}

TEST_F(WeeklyRewardViewTest, RewardArrivingLateCanBeClaimed) {
  enterWithWins(1000);
  silenceAnn();
  go("Menu/Heroes");
  now = now + std::chrono::days(7);
  HttpAgent::INIT_TIME_CHECK();
  const SlowNetwork line(2);
  UIViewManager::Instance()->PopView();
  app->runFor(1);
  UIViewManager::Instance()->PushView(View::weekly_reward, "");
  app->runFor(0.5f);
  EXPECT_FALSE(view().RewardButton->interactable());
  wait(3);
  EXPECT_TRUE(boardSays("500,000"));
  EXPECT_TRUE(view().RewardButton->interactable());
  EXPECT_EQ(view().RewardSortText->text(), "Weekly reward");
}

TEST_F(WeeklyRewardViewTest, AnnCommentsOnceOnEachRanking) {
  enterLobby();
  FileInOutput::writeStringToFile(R"({"IDList":[101,)", speechFile());
  open(WeeklyRewardView::BuildInitData(1, 99, 0));
  EXPECT_EQ(view().RewardSortText->text(), "Monthly reward");
  EXPECT_EQ(view().Ann->alpha, 0) << "she has come to the front";
  if (view().talkEvent->isTyping()) go("talkEvent/Tap");  // shows the whole line
  go("talkEvent/Tap", 0.2f);
  EXPECT_NE(textAt("talkEvent/Stand/ChatTxt"), "") << "it fades with the page";
  wait();
  EXPECT_EQ(view().Ann->alpha, 1);
  EXPECT_EQ(FileInOutput::readStringFromFile(speechFile()), R"({"IDList":[101]})");
  EXPECT_EQ(FileInOutput::readStringFromFile(speechFile() + ".damaged-1"), R"({"IDList":[101,)");
  expectInLog(speechFile());
  go("Sort", 1.2f);
  EXPECT_FALSE(isShown("talkEvent"));
}

}  // namespace

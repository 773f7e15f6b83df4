#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/ui/canvas.h"
#include "events/event_record.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/board/goals_board.h"
#include "lobby/main_board.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "lobby/user_banner.h"
#include "research/research_script.h"
#include "screen_test.h"
#include "server/calendar.h"

using namespace engine;

using Lines = std::vector<std::string>;

struct BoardsTest : ScreenTest {
  // Returns the texts of the visible goals; "v " marks a reached one.
  Lines shownGoals() {
    Lines all;
    for (int row = 0; row < 4; ++row) {
      const std::string status = format("GoalStatus{0}", row);
      if (isShown(status)) all.push_back((isShown(status + "/Box/CheckSign") ? "v " : "") + textAt(status + "/Desc"));
    }
    return all;
  }
};

TEST_F(BoardsTest, EventsOpenFirstAndDisappearAtEnd) {
  enterLobby();
  EXPECT_TRUE(isShown("BoardPages/Event"));
  go("Menu/Missions");
  back();
  EXPECT_TRUE(isShown("BoardPages/ClickSchool"));
  findFirst<MainBoard>()->OnShowBackButtonEvent();
  EXPECT_FALSE(isShown("EventButton"));
  findFirst<MainBoard>()->OnHideBackButtonEvent();
  go("EventButton");
  EventRecord::Instance()->event_list.clear();
  findFirst<MainBoard>()->RefreshEventBoard();
  EXPECT_FALSE(isShown("EventButton"));
  EXPECT_TRUE(isShown("BoardPages/ClickSchool"));
}

TEST_F(BoardsTest, GoalsLeadFromFirstHeroToResearch) {
  enterLobby([](PlayerState& account) {
    account.hero_info[0].r = 10;
    account.record_info.TotalWorld = 12;
    account.record_info.TotalLeague = 9;
    account.research_list.clear();
  });
  const auto own = [](int research, bool isOwn) {
    HeroData::GET(ResearchScript::GET(research)->Reward)->IsOwn = isOwn;
  };
  for (int id = 501; id <= 510; ++id) own(id, id == 503);  // as if only Bastion had been chosen as a first hero
  GoalsBoard& goals = *findFirst<GoalsBoard>();
  UserRecord& record = *UserRecord::Instance();
  goals.updateGoals();
  EXPECT_EQ(shownGoals(), (Lines{"v Raise a hero to rank 10", "Raise a hero to tech 10"}));

  HeroData::GET(ResearchScript::GET(503)->Reward)->Tech = 10;  // another hero than the one with rank 10
  goals.updateGoals();
  EXPECT_EQ(shownGoals(),
            (Lines{"v World x 10", "League x 10", "Recruit Tobin and Thessa", "Recruit Bastion and Oda"}));
  record.AddResearch(501);
  record.AddResearch(502);
  own(504, true);  // from a ball
  record.AddResearch(505);
  record.AddResearch(506);
  goals.updateGoals();
  EXPECT_EQ(shownGoals(), (Lines{"v Recruit Vix and Corvin", "Recruit Ditto and Lumen", "Recruit Borro and Sable"}));
  EXPECT_FALSE(goals.Complete);

  for (int id = 507; id <= 510; ++id) record.AddResearch(id);
  goals.updateGoals();
  EXPECT_EQ(shownGoals(), Lines{Lang::MSG("GOALS_NONE")});
  EXPECT_TRUE(goals.Complete);
}

TEST_F(BoardsTest, SyncTooltipShowsCappedDailyWins) {
  enterLobby(Preparation(keepUp) + [](PlayerState& account) { account.exp_info.ExpLeagueWin = 12; });
  go("NamePanel");
  EXPECT_FALSE(isShown("SyncToolTip")) << "a tap is too short";
  ASSERT_EQ(hold("NamePanel"), "");
  wait();
  EXPECT_NE(textAt("SyncToolTip/league").find("#7BBD2FFF>10<"), std::string::npos);
  letGo();
  wait();
  EXPECT_FALSE(isShown("SyncToolTip"));
}

TEST_F(BoardsTest, MissionPaysOnceAndRenewsDaily) {
  enterLobby(Preparation(keepUp) +
             [](PlayerState& account) { account.record_info.DailyWorld = account.record_info.DailyWorldWin = 3; });
  const int gold = UserData::Instance()->Gold, reward = UserRecord::Instance()->GetMission(1)->RewardGold;
  go("Menu/Missions");
  const std::string title = textAt("Mission1/Title");
  go("Mission1/RewardButton");
  EXPECT_EQ(UserData::Instance()->Gold, gold + reward);
  EXPECT_TRUE(isShown("Mission1/CompleteButton") && !isShown("Mission1/RewardButton"));
  back();
  EXPECT_FALSE(isShown("newMarkMission"));

  go("Menu/Missions");
  EXPECT_TRUE(isShown("Mission1/CompleteButton"));
  setWallClock([tomorrow = UserData::Instance()->StandardTime + fromSeconds(60)] { return tomorrow; });
  EXPECT_FALSE(TopPanel::Instance->CheckStandardTime(true));
  wait();
  EXPECT_EQ(takeBoxText(), Lang::MSG("TIME_UPDATE"));
  go("Menu/Missions");
  const std::string next = textAt("Mission1/Title");
  EXPECT_NE(next, title);
  back();

  setWallClock([later = UserData::Instance()->StandardTime + fromSeconds(60)] { return later; });
  go("Menu/Missions");
  EXPECT_NE(textAt("Mission1/Title"), next) << "who comes on the next day finds its missions";
  EXPECT_EQ(takeBoxText(), "");
  go("Mission1/ShortCutButton");
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::world);
}

TEST_F(BoardsTest, NoticeLeavesOptionsUsable) {
  enterLobby();
  PopupAlarm::SHOW({}, "Title", "Words", true, {});
  go("Setup");
  EXPECT_EQ(press("Tabs/Language"), "");
}

TEST_F(BoardsTest, BannerShowsOnlyLatestReply) {
  enterLobby();
  prepareAccount("Other");
  const GameObject card = copy(Resources::Load<SceneObject>("UserBanner"), findObject("PopCanvas"));
  UserBanner& banner = *card->get<UserBanner>();
  banner.SetDataByNickName("Other");
  banner.SetDataByNickName("Rowan");
  EXPECT_EQ(card->get<CanvasGroup>()->alpha, 0);
  wait();
  EXPECT_EQ(banner.userText->text(), "Rowan");
  EXPECT_EQ(card->get<CanvasGroup>()->alpha, 1);

  banner.SetDataByNickName("Other");
  card->setActive(false);
  wait();
  EXPECT_FALSE(card->active());

  banner.SetDataByNickName("Nobody");
  wait();
  EXPECT_FALSE(card->active());
}

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/base/split.h"
#include "engine/ui/canvas.h"
#include "events/event_record.h"
#include "heroes/hero/hero_book_view.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/board/goals_board.h"
#include "lobby/main_board.h"
#include "lobby/ui_view_manager.h"
#include "lobby/user_banner.h"
#include "research/research_script.h"
#include "screen_test.h"
#include "server/calendar.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

using Lines = std::vector<std::string>;

struct BoardsTest : ScreenTest {
  // Returns the lines of the visible goals; "v " marks a reached one. A goal to research two heroes has a second line
  // until it is reached: what to do next for one of them.
  Lines shownGoals() {
    Lines all;
    for (int row = 0; row < 4; ++row) {
      const std::string status = format("GoalStatus{0}", row);
      if (!isShown(status)) continue;
      const std::string text = textAt(status + "/Desc"), mark = isShown(status + "/Box/CheckSign") ? "v " : "";
      for (const std::string_view line : split(text, '\n')) all.push_back(mark + std::string(line));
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
  EXPECT_FALSE(isShown("EventButton/NewMark"));
  EventRecord::Instance()->event_word_completion_info->t_p = 1;
  UIDataManager::Instance()->messageCame();
  EXPECT_TRUE(isShown("EventButton/NewMark")) << "a point that can be exchanged";
  EventRecord::Instance()->event_list.clear();
  findFirst<MainBoard>()->RefreshEventBoard();
  EXPECT_FALSE(isShown("EventButton"));
  EXPECT_TRUE(isShown("BoardPages/ClickSchool"));
}

TEST_F(BoardsTest, GoalsLeadFromFirstHeroToResearch) {
  enterLobby([](PlayerState& account) {
    account.hero_info[0].r = 10;
    account.record_info.TotalWorld = 7;
    account.gold = 100;
    account.research_list.clear();
  });
  const auto own = [](int research, bool isOwn) {
    HeroData::GET(ResearchScript::GET(research)->Reward)->IsOwn = isOwn;
  };
  for (int id = 501; id <= 510; ++id) own(id, id == 503);  // as if only Bastion had been chosen as a first hero
  GoalsBoard& goals = *findFirst<GoalsBoard>();
  UserRecord& record = *UserRecord::Instance();
  goals.updateGoals();
  EXPECT_EQ(shownGoals(), (Lines{"v Raise a hero to rank 10 (10/10)", "Raise a hero to tech 10 (1/10)"}));

  const SharedRef<HeroData> bastion = HeroData::GET(ResearchScript::GET(503)->Reward);
  bastion->Tech = 9;
  goals.updateGoals();
  go("GoalStatus1", 1);
  EXPECT_EQ(findFirst<HeroBookView>()->LastUpdateHeroData, bastion) << "who is nearest to the goal";
  back();
  bastion->Tech = 10;
  goals.updateGoals();
  EXPECT_EQ(shownGoals(), (Lines{"World battles 7/10", "League battles 0/10", "Recruit Tobin and Thessa",
                                 "<size=14>Tobin: World battles x 10</size>", "Recruit Bastion and Oda",
                                 "<size=14>Oda: win back story 3</size>"}));
  look("first-heroes");
  record.TotalWorld = 12;
  UserData::Instance()->Gold = 2900;
  goals.updateGoals();
  EXPECT_EQ(shownGoals()[0], "v World battles 10/10");
  EXPECT_EQ(shownGoals()[3], "<size=14>Tobin: Gold 2,900/3,000</size>");
  UserData::Instance()->Gold = 3000;
  goals.updateGoals();
  EXPECT_EQ(shownGoals()[3], "<size=14>Tobin is ready to join you!</size>");
  go("GoalStatus2", 1);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::research);
  EXPECT_TRUE(isShown("Goal501"));
  back();

  for (int id = 501; id < 510; ++id) own(id, id != 505);
  goals.updateGoals();
  EXPECT_EQ(shownGoals(),
            (Lines{"Recruit Vix and Corvin", "<size=14>Vix: win back story 6</size>", "v Recruit Ditto and Lumen",
                   "Recruit Borro and Sable", "<size=14>Sable: Sync 1/20</size>", "League battles 0/10"}));
  EXPECT_FALSE(isShown("GoalStatus1/Arrow")) << "both are here";
  EXPECT_FALSE(isShown("GoalStatus2/Arrow")) << "the research doesn't show her yet";
  record.TotalLeague = 10;
  UserData::Instance()->Exp = UserData::SYNC_EXP[1];
  goals.updateGoals();
  EXPECT_EQ(shownGoals().back(), "<size=14>Sable: Defence · Round 0/15</size>");
  EXPECT_TRUE(isShown("GoalStatus2/Arrow"));
  EXPECT_FALSE(goals.Complete);

  for (int id = 501; id <= 510; ++id) record.AddResearch(id);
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
  wait(2.5f);  // the open page fetches the new day itself
  awaitReplies();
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

TEST_F(BoardsTest, MissionLeadsToIslandOnlyWhenOpen) {
  enterLobby(prepared::tutorialsUnseen({TutorialScript::SORT::FIRST_JOE2}));
  go("Menu/Missions");
  go("Mission3/ShortCutButton", 1.5f);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::mission);
  EXPECT_TRUE(TutorialManager::Instance()->isPlayTutorial());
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

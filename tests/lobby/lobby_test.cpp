#include "app/game_master.h"
#include "core/tables/lang.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/ui/press.h"
#include "engine/view/things.h"
#include "events/event_record.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "lobby/alarms/popup_panel_alarm.h"
#include "lobby/main_views.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "research/research_script.h"
#include "screen_test.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

struct LobbyTest : ScreenTest {
  LobbyTest() { enterLobby(); }
  static MainViews& home() { return *findFirst<MainViews>(SceneObject::Search::All); }
};

TEST_F(LobbyTest, TopBarFollowsAccountAndBackAction) {
  EXPECT_EQ(TopPanel::Instance->Name->text(), "Rowan");
  UserData::Instance()->Gold = 1234568;
  UserData::Instance()->DecGold(1);
  EXPECT_EQ(TopPanel::Instance->Gold->text(), "1,234,567");

  go("Menu/Mods");
  int instead = 0;
  TopPanel::SetBackActionForOnce([&instead] { ++instead; });
  go("BackButton");
  EXPECT_EQ(instead, 1);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::mod);
  TopPanel::SetEnable(false);
  EXPECT_NE(press("BackButton"), "");
  TopPanel::SetEnable(true);
  go("BackButton");
  EXPECT_TRUE(UIViewManager::Instance()->IsMain());
  EXPECT_EQ(log.all(), "");
}

TEST_F(LobbyTest, IslandShowsNewDay) {
  go("WarIsland/Button");
  back();
  UserRecord::Instance()->DailySummon = UserRecord::Instance()->LeagueTry = 5;
  UIDataManager::Instance()->setMessageCount(0);
  setWallClock([tomorrow = UserData::Instance()->StandardTime + fromSeconds(60)] { return tomorrow; });
  go("WarIsland/Button");
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::WarIsland);
  EXPECT_EQ(std::pair(UserRecord::Instance()->DailySummon, UserRecord::Instance()->LeagueTry), std::pair(0, 0));
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 1) << "the day's gift";
  EXPECT_EQ(textAt("ToSummon/Sign/Standing"), StageUnitScript::GET(UserRecord::Instance()->SummonID)->name);
}

TEST_F(LobbyTest, ExpiredDayReturnsToMainView) {
  ASSERT_TRUE(TopPanel::Instance->CheckStandardTime(true));
  go("Menu/Missions");
  const Date tomorrow = UserData::Instance()->StandardTime + fromSeconds(60);
  setWallClock([tomorrow] { return tomorrow; });
  UIDataManager::Instance()->setMessageCount(0);
  EXPECT_FALSE(TopPanel::Instance->CheckStandardTime(true));
  EXPECT_EQ(takeBoxText(), Lang::MSG("TIME_UPDATE"));
  awaitReplies();
  app->runFor(1);
  EXPECT_TRUE(UIViewManager::Instance()->IsMain());
  EXPECT_TRUE(TopPanel::Instance->CheckStandardTime(true));
  EXPECT_TRUE(home().newMarkMessage->active()) << "the day's gift";
  openLobby();
  TopPanel::Instance->CheckNotice();
  wait();
  EXPECT_TRUE(isShown("TodayAttendance"));
}

TEST_F(LobbyTest, AttendancePreventsReviewQuestion) {
  EventRecord& events = *EventRecord::Instance();
  UserData::Instance()->SetStageNow(1, StageDataScript::GET(1)->progressAt(0));
  events.isAlreadyRewardReview = false;
  events.UpdateReviewQuestionEnable();
  UserRecord::Instance()->AttendanceReward = false;
  TopPanel::execNotice = true;
  TopPanel::Instance->CheckNotice();
  events.EnableReviewQuestion();
  wait();
  events.EnableReviewQuestion();
  EXPECT_EQ(takeBoxText(), "");
  back(1);  // closes the events
  back(1);  // closes the attendance
  events.EnableReviewQuestion();
  EXPECT_EQ(takeBoxText(), Lang::MSG("OPEN_EVENT_REVIEW_POPUP_DESC")) << "another time";
}

TEST_F(LobbyTest, AttendanceWaitsForMainView) {
  UIViewManager::Instance()->PushView(View::hero);
  wait();
  UserRecord::Instance()->AttendanceReward = false;
  TopPanel::execNotice = true;
  TopPanel::Instance->CheckNotice();
  wait();
  EXPECT_FALSE(isShown("EventPopup"));
  UIViewManager::Instance()->PopView();
  wait();
  EXPECT_TRUE(isShown("EventPopup"));
}

TEST_F(LobbyTest, ArrowGuidesBeginners) {
  const auto arrows = [] {
    home().SetGoImage();
    std::string shown;
    for (const auto& arrow : {home().GoImageWorld, home().GoImageWarIsLand, home().GoImageLeague})
      if (arrow->active()) shown += arrow->name;
    return shown;
  };
  UserRecord& record = *UserRecord::Instance();
  EXPECT_EQ(arrows(), "GoImageWorld");
  UserData::Instance()->SetStageNow(3, StageDataScript::GET(3)->progressAt(0));
  EXPECT_EQ(arrows(), "GoImageWarIsLand");
  record.DailyDefencePlay = record.DailyDefenceWinMAX;
  record.DailySummon = record.DailySummonTotalMAX;
  record.LeagueWP = 300;
  EXPECT_EQ(arrows(), "GoImageLeague");
  record.LeagueWP = 301;
  EXPECT_EQ(arrows(), "");
  record.DailySummon = 0;
  UserData::Instance()->Exp = 100;
  EXPECT_EQ(arrows(), "");
}

TEST_F(LobbyTest, MarksAndLocksFollowAccount) {
  UIDataManager::Instance()->setMessageCount(0);
  EXPECT_FALSE(home().newMarkMessage->active());
  UIDataManager::Instance()->setMessageCount(2);
  EXPECT_TRUE(home().newMarkMessage->active());
  EXPECT_FALSE(home().newMarkMod->active());
  EXPECT_FALSE(home().ClanButtonLock->active());

  UserData::Instance()->IncMod(101, 1);
  RecordManager::Instance()->SetCheckNewItem(RecordManager::Kind::Mod, 101);
  std::erase(TutorialManager::tutorialInfo.complete_tutorial, TutorialScript::SORT::WORLD_PLAY_3);
  openLobby();
  EXPECT_TRUE(home().newMarkMod->active());
  EXPECT_TRUE(home().ClanButtonLock->active());
  EXPECT_NE(press("Clan/Button"), "");
}

TEST_F(LobbyTest, GainsAreShownOnMainView) {
  const std::string before = home().ModTextNone->text();
  ASSERT_FALSE(home().newMarkMod->active());
  UserData::Instance()->IncResouce(RecordTypes::Place::ClickSchool, AddResourceData().AddMod(101), "1");
  app->frames(2);
  EXPECT_TRUE(home().newMarkMod->active());
  EXPECT_NE(home().ModTextNone->text(), before);
}

TEST_F(LobbyTest, HeroesAppearInTurn) {
  const Ref<Sprite> first = home().hero1->sprite;
  EXPECT_TRUE(first && home().hero1->activeAndEnabled() && !home().hero2->activeAndEnabled());
  app->runFor(5);
  EXPECT_TRUE(!home().hero1->activeAndEnabled() && home().hero2->activeAndEnabled());
  EXPECT_TRUE(home().hero2->sprite && home().hero2->sprite != first);
}

TEST_F(LobbyTest, NoticeOpensViewOfReward) {
  using Alarms = PopupAlarmManager;
  GameMaster::Instance()->LoadedScene = GameMaster::UIFLOW;
  GameMaster::Instance()->isLoadingComplete = true;
  UserData::Instance()->weekly_reward = true;
  const std::pair<Alarms::KIND, View> ways[] = {{Alarms::STAGE, View::message},
                                                {Alarms::RESEARCH, View::research},
                                                {Alarms::WORLD_MISSION, View::world},
                                                {Alarms::WEEKLY_REWARD, View::weekly_reward},
                                                {Alarms::CLICK_SCHOOL, View::main}};
  for (const auto& [kind, view] : ways) {
    Alarms::Instance()->NowShowData = {kind, kind == Alarms::RESEARCH ? ResearchScript::GET_LIST().front()->ID : 1};
    Alarms::Instance()->Show(0, true);
    app->runFor(1);
    go("Okbutton");
    awaitReplies();
    EXPECT_EQ(UIViewManager::Instance()->NowView(), view) << nameOf(kind);
  }
  EXPECT_EQ(log.all(), "");
}

TEST_F(LobbyTest, RewardBoxIsDelayedAndAnsweredOnce) {
  int answers = 0;
  const auto box =
      PopupPanelAlarm::SHOW({}, "Well done", "", PopupPanelAlarm::KIND::gold, 250, true, 1, [&answers] { ++answers; });
  EXPECT_NE(press("Body/YesButton"), "");
  app->runFor(1.3f);
  EXPECT_EQ(box->nameAndCountText->text(), " x 250");
  box->clickYes();
  box->clickYes();
  app->runFor(0.5f);
  EXPECT_EQ(answers, 1);
  EXPECT_FALSE(box);
}

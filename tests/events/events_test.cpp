/*
 * Plays the daily life of the lobby: offers, event pages, the attendance stamp, review requests
 * and event rewards. Most tests log in, press objects by name, and compare what is shown with the
 * client's records and the stored account. Popups at login form a chain that `CheckNotice` starts,
 * in which offers and events come before the stamp, so closing one reveals the next. Dates come
 * from a test clock, and after it is moved the lobby learns of the new day only from a check or a
 * press that makes one.
 */
#include "app/game_master.h"
#include "core/base/deployment.h"
#include "core/tables/lang.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/device/device.h"
#include "events/event_board.h"
#include "events/event_popup_manager.h"
#include "events/event_record.h"
#include "events/popup_attendance.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "screen_test.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/rewards.h"
#include "test_clock.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using std::chrono::days;

namespace {

struct EventsTest : ScreenTest {
  // The store address belongs to the whole process and would otherwise stay set for later tests.
  ~EventsTest() override { deployment().storePage.clear(); }

  // Enters the lobby after `change` has been applied to the account, which is already up to date for today.
  void enterWith(std::function<void(Account&)> change) {
    enterLobby([&](Account& account, const GameTables& tables) {
      keepUp(account, tables);
      change(account);
    });
  }
  void openPage(int event) {
    EventPopupManager::find()->SetEvent(event);
    wait();
  }
  void agreeTo(const std::string& button) {
    // The press only asks for confirmation; the reward is announced after "YesButton". `button` is
    // added to the failure text because tests call this several times.
    go(button);
    go("YesButton", 1.5f);
    EXPECT_EQ(takeBoxText(), Lang::MSG("CHECK_MESSAGE_REWARD")) << button;
  }
  static EventRecord& record() { return *EventRecord::Instance(); }

  // Both the word event and the April Fool event run at this time. Noon keeps steps of whole days
  // away from midnight.
  TestClock now{Date(2027, 4, 1, 12)};
};

struct Browser : Device {
  // Static, because the device is handed over to `setDevice` while the test still has to read the
  // list. Each new browser clears it.
  static inline std::vector<std::string> opened;
  Browser() { opened.clear(); }
  bool open(const std::string& address) override { return opened.push_back(address), true; }
};

}  // namespace

TEST_F(EventsTest, LoginShowsOffersEventsAndStamp) {
  // With a store address the chain begins with an offer. `OffersWaitForTutorial` covers the case
  // without one.
  deployment().storePage = "https://store.example/app?id=spilled-ink";
  logIn("Rowan", [this](Account& account) {
    // The login adds today's attendance to these two, so day 2 appears as completed and day 3 as
    // today's.
    account.school_record_info.TotalAttendance = 2;
    account.superPassEnd = now + days(10);
  });
  openLobby();
  TopPanel::Instance->CheckNotice();
  wait();
  EXPECT_TRUE(isShown("Pages/Starter")) << "the pass is no offer to its holder";
  back();
  EXPECT_TRUE(isShown("Pages/Word"));
  back(1.5f);
  EXPECT_TRUE(isShown("Normal/Days/2Day/CompleteMask"));
  EXPECT_TRUE(isShown("Normal/Days/3Day/TodayAttendance"));
  EXPECT_TRUE(isShown("SuperPass/Days/3Day/TodayAttendanceSuperPass"));
  // The holder of a pass receives two letters, one for the normal row and one for the pass row.
  EXPECT_EQ(std::ranges::count(mail(), int(RecordTypes::Place::Attendance),
                               [](const MessageData& mail) { return mail.kind; }),
            2);
  for (int day = 1; day <= gift::attendanceDays; ++day) {
    const Goods gift = rewards::attendance(day);
    const std::string cell = format("Normal/Days/{0}Day/", day);
    // A day without gold hides its label, which is compared as "0".
    EXPECT_EQ(isShown(cell + "Gold") ? textAt(cell + "Gold") : "0", toText(gift.gold, "n0"));
    EXPECT_EQ(textAt(cell + "Balls"), std::to_string(gift.ball + gift.ballSuper));
  }
  back(1);

  go("Stamp");
  // When the player opens the calendar again, today's stamp is a plain mask and no longer the
  // fresh one that the login showed.
  EXPECT_TRUE(isShown("Normal/Days/3Day/TodayMask"));
  EXPECT_FALSE(isShown("TodayAttendance"));
  back(1);
  go("Package");
  go("FairBanner");
  EXPECT_NE(textAt("Fair/Words/Desc").find("May 2019"), std::string::npos) << "its period";
  back();
  EXPECT_FALSE(isShown("EventPopup")) << "the chain runs once";
}

TEST_F(EventsTest, EndedEventLeadsToStamp) {
  logIn("Rowan");
  openLobby();
  TopPanel::Instance->CheckNotice();
  wait();
  ASSERT_TRUE(isShown("Pages/Word"));
  // Twenty-eight days later the word event is over while its page is still open.
  now = now + days(28);
  EXPECT_FALSE(TopPanel::Instance->CheckStandardTime(false));
  wait(1.5f);
  // The login counted day 1 and the new date counts day 2. The 27 days in between are not made up
  // for.
  EXPECT_TRUE(isShown("Normal/Days/2Day/TodayAttendance"));
}

TEST_F(EventsTest, ReviewFromEventsDelaysStamp) {
  // An empty value means that the account has not yet been rewarded for a review.
  logIn("Rowan", [](Account& account) { account.app_review.clear(); });
  openLobby();
  TopPanel::Instance->CheckNotice();
  wait();
  openPage(EventList::PUSH);
  go("Pages/Push/Words/reviewButton");
  go("YesButton", 1.5f);
  EXPECT_TRUE(isShown("SendPage/Leaf/Contents"));
  // Leaving the event popup would normally bring up the stamp at once. It has to wait until the
  // form is closed.
  EXPECT_FALSE(isShown("PopCanvas/Attendance")) << "it would cover the form";
  back(1.5f);
  EXPECT_TRUE(isShown("PopCanvas/Attendance"));
  back(1);
  go("Menu/Missions");
  TopPanel::Instance->showStamp();  // waits for the main view
  // No time passes after going back, so that the button can be pressed before the waiting stamp
  // appears by itself.
  back(0);
  // `press` returns an empty text on success. Retrying on each frame catches the first moment at
  // which the button works.
  ASSERT_TRUE(app->runUntil([] { return press("Stamp").empty(); }, 0.4f));
  wait();
  back(1.5f);
  EXPECT_FALSE(isShown("PopCanvas/Attendance")) << "the player has already opened it";
}

TEST_F(EventsTest, NoticeFromEventsDelaysStamp) {
  logIn("Rowan");
  openLobby();
  TopPanel::Instance->CheckNotice();
  wait();
  EXPECT_TRUE(isShown("EventPopup"));
  // Jumps to the messages while the event popup is open, which ends the popup but must not let the
  // stamp cover the new view.
  GameMaster::Instance()->ToMessage(0);
  wait(2);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::message);
  EXPECT_FALSE(isShown("PopCanvas/Attendance"));
  back(1.5f);
  EXPECT_TRUE(isShown("PopCanvas/Attendance"));
}

TEST_F(EventsTest, OffersWaitForTutorial) {
  logIn("Rowan");
  openLobby();
  // A running guide holds the whole chain back, and closing the guide resumes it without another
  // call of `CheckNotice`.
  TutorialManager::Instance()->goGuideTutorialSort(TutorialScript::SORT::GUIDE_PLUG_BUTTON, {});
  TopPanel::Instance->CheckNotice();
  wait();
  EXPECT_FALSE(isShown("EventPopup"));
  TutorialManager::Instance()->close(true);
  wait();
  EXPECT_TRUE(isShown("EventPopup"));
  EXPECT_FALSE(isShown("PackagePopup")) << "nothing is on sale here";
}

TEST_F(EventsTest, AttendanceIsCountedOncePerDay) {
  // Compares the client's count with the stored one, since a day counted on one side only would go
  // unnoticed otherwise.
  const auto expectDays = [this](int count) {
    EXPECT_EQ(UserRecord::Instance()->TotalAttendance, count);
    EXPECT_EQ(stored().school_record_info.TotalAttendance, count);
  };
  enterLobby();
  expectDays(1);

  now = now + days(1);
  go("Stamp");  // finds that the day is over
  back();
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 1);
  // With the count back at zero, a second letter for the same day would show after the next press.
  UIDataManager::Instance()->setMessageCount(0);  // the gift is taken
  go("Stamp");
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 0);
  EXPECT_TRUE(isShown("Normal/Days/2Day/TodayAttendance"));
  back(1);
  TopPanel::Instance->CheckNotice();
  expectDays(2);

  // Logging in again on the same day leaves the count at 2, and logging in after three days raises
  // it to 3, by one and not by three.
  for (const int passed : {0, 3}) {
    now = now + days(passed);
    logIn();
    // Asks for the day's update once more right after the login, which must not count the day
    // twice.
    ask<TimeUpdate>();
    expectDays(passed ? 3 : 2);
  }
}

TEST_F(EventsTest, LoginPopupsSkipEndedEvents) {
  // Called before there is a lobby and again inside one; no event popup may be open after either
  // call.
  PopupAttendance::SHOW_WITH_PACKAGE_EVENT_EVENT();
  enterLobby([this](Account& account) { account.created = Date(now) - days(40); });
  PopupAttendance::SHOW_WITH_PACKAGE_EVENT_EVENT();
  EXPECT_FALSE(isShown("EventPopup"));
  go("SuperPassBuy", 1);
  EXPECT_TRUE(isShown("DetailSuperPass"));
}

TEST_F(EventsTest, DuplicateEventUsesLastEntry) {
  const auto in = [this](int seconds) { return serverTime(now + std::chrono::seconds(seconds)); };
  // Event 1 is listed twice, and its later entry, which ended a second ago, wins over the one with
  // 9 seconds left. Event 2 ends at this very second and still counts as running. Event 3 starts
  // in one second, so it passes the check of the end alone but not the check of both times.
  record().Init({{1, "", in(9)}, {1, "", in(-1)}, {2, "", in(0)}, {3, in(1), in(9)}, {4, in(-9), ""}}, "", {}, {});
  const std::pair<bool, bool> expected[] = {{false, false}, {true, true}, {true, false}, {false, false}};
  for (int id = 1; const auto& each : expected) {
    EXPECT_EQ(std::pair(record().CheckEventTime(id), record().CheckEventTimeStartEnd(id)), each) << id;
    ++id;
  }
}

TEST_F(EventsTest, AprilFoolBoxFollowsItsDates) {
  // The day before the event. The clock has to be set before the lobby is entered.
  now = Date(2027, 3, 31, 12);
  enterLobby();
  EXPECT_FALSE(isShown("AprilFoolButton"));
  now = now + days(1);
  go("Stamp");  // finds that the day is over
  EXPECT_TRUE(isShown("AprilFoolButton"));
  EXPECT_EQ(takeBoxText(), Lang::MSG("TIME_UPDATE"));
  now = now + days(7);
  go("Stamp");
  EXPECT_FALSE(isShown("AprilFoolButton"));
}

TEST_F(EventsTest, BannersPauseWhilePopupIsOpen) {
  enterLobby();
  go("EventButton");
  // Opens the page of the poster and stays there for 12 seconds, longer than a banner is shown.
  // The next poster must appear only after the popup is closed.
  go("WordPoster", 12);
  EXPECT_TRUE(isShown("WordPoster"));
  back(1);
  EXPECT_TRUE(isShown("AprilFoolPoster"));
  EXPECT_FALSE(isShown("WordPoster"));

  // All events can end at midnight, before the lobby is updated. Until then, the poster stays.
  const std::vector<EventList> events = std::exchange(record().event_list, {});
  wait(12);
  EXPECT_TRUE(isShown("AprilFoolPoster")) << "an empty board tells nothing";
  // The events are put back, since the steps below need the word event and the push event.
  record().event_list = events;

  openPage(EventList::WORD);
  // Only the push event is left, so the open word page has to close when the board is set again.
  std::erase_if(record().event_list, [](const EventList& event) { return event.id != EventList::PUSH; });
  record().SetEventBoard();
  wait();
  EXPECT_FALSE(isShown("EventPopup")) << "its page is over";
  go("EventButton", 11);
  EXPECT_TRUE(isShown("PushPoster"));
}

TEST_F(EventsTest, PointsBuyLettersForWords) {
  enterWith([](Account& account) { account.event_word_completion->t_p = 1, account.event_word_completion->e_c = 6; });
  // Seven battles are played for a mission of five; the two extra ones don't show in its count.
  for (int battle = 0; battle < 7; ++battle) record().UpdateWordEventMissionCount(1, 0, 0, 0);
  openPage(EventList::WORD);
  EXPECT_EQ(textAt("Mission0/Words/Count"), "5/5");
  EXPECT_EQ(textAt("totalUsablePoint"), "Your points: 2");
  EXPECT_NE(press("Exchange1"), "") << "it costs three";
  // The word can't be taken before its letter has been bought.
  EXPECT_NE(press("Word0/Take"), "");

  agreeTo("Exchange2");
  agreeTo("Word0/Take");
  // A word that was taken can't be taken again.
  EXPECT_NE(press("Word0/Take"), "");
  EXPECT_EQ(record().GetTotalPoint(), 1);
  EXPECT_EQ(stored().event_word_completion->w_c_l, std::vector{0});

  // A new day restarts the missions.
  record().SetDailyWordEvent();
  EXPECT_EQ(textAt("Mission0/Words/Count"), "0/5");
}

TEST_F(EventsTest, AprilFoolGiftIsGivenOnce) {
  enterWith([](Account& account) { account.event_fools_day->l_p = EventFoolsDay::battlesForGift; });
  openPage(EventList::APRIL_FOOL);
  agreeTo("Claim");
  go("Claim");
  // The second claim opens no reward box.
  EXPECT_EQ(takeBoxText(), "");
  back();

  // Read before the box is pressed for the first time, so the final check covers the sum of both
  // presses.
  const int gold = stored().gold;
  go("AprilFoolButton", 5);
  back(1.5f);
  // 7509 seconds, which the button shows as 02:05:09.
  record().SetAprilFoolEventDayBoxClear(2 * 3600 + 5 * 60 + 9);
  wait(1.1f);
  EXPECT_EQ(textAt("AprilFoolButton"), "02:05:09");
  go("AprilFoolButton");
  EXPECT_EQ(UserData::Instance()->Gold, gold + 4010);
}

TEST_F(EventsTest, ReviewIsRequestedOnceADay) {
  enterLobby(prepared::stagesCompleted(1) + [](Account& account) { account.app_review.clear(); });
  // The first call decides whether a request is due and the second one shows it, so the order
  // matters.
  const auto afterBattle = [] {
    record().UpdateReviewQuestionEnable();
    record().EnableReviewQuestion();
  };
  afterBattle();
  EXPECT_EQ(takeBoxText(), Lang::MSG("OPEN_EVENT_REVIEW_POPUP_DESC"));
  afterBattle();
  EXPECT_EQ(takeBoxText(), "");

  now = now + days(1);
  TopPanel::Instance->CheckStandardTime(false);
  wait();
  openPage(EventList::PUSH);
  // Records addresses instead of opening them. No store page is set here, so the review goes to
  // the form and the list stays empty.
  setDevice(std::make_unique<Browser>());
  go("Pages/Push/Words/reviewButton");
  go("YesButton");
  EXPECT_EQ(Browser::opened, std::vector<std::string>()) << "there is no store";
  EXPECT_EQ(textAt("SendPage/Leaf/Title"), "Write a review") << "but the library reads letters";
  EXPECT_FALSE(isShown("SendPage/Leaf/About"));
  EXPECT_FALSE(isShown("EventPopup")) << "it would cover the form";
  look("review");
  EXPECT_EQ(typeText("SendPage/Leaf/Contents", "I laughed, and then I cried."), "");
  go("Agree");
  EXPECT_EQ(stored().app_review, "") << "the gift is for what is written";
  go("Submit");
  EXPECT_EQ(takeBoxText(), Lang::MSG("QUESTION_COMPLETE"));
  wait();
  EXPECT_EQ(takeBoxText(), Lang::MSG("CHECK_MESSAGE_REWARD"));
  // This value marks the review as rewarded, which is why the battle on the next day asks for
  // nothing.
  EXPECT_EQ(stored().app_review, "ENABLE");
  wait();
  EXPECT_FALSE(isShown("SubViews/question")) << "the form was opened from the lobby";
  now = now + days(1);
  afterBattle();
  EXPECT_EQ(takeBoxText(), "");
}

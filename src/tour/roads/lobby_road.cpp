// A day in the lobby: the board, a notice, the mail, the missions, and the next morning. Also the gallery's widgets.
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/ui/press.h"
#include "events/event_record.h"
#include "lobby/mail/notice_view.h"
#include "server/calendar.h"
#include "server/letters.h"
#include "tour/tour_script.h"

namespace {

using Place = RecordTypes::Place;

constexpr auto dayBegun = keepUp;  // otherwise the login would start a new day and reset the counts

// Puts all letters into the account before the player arrives, so the mailbox is full at the first
// look.
void fillMailbox(Account& account, const GameTables& tables) {
  thankForFirstWeek(account, tables);
  Goods everything = Goods().AddGold(500).AddChip(20).AddBall(3).AddBallSuper(1).AddSpray(2);
  everything.AddMod({101, 202, 301, 401}).AddItem({1, 102, 203});
  sendLetter(account, tables, "Sorry for the blots", "The press ran hot last night.\nPlease take these.", everything);
  // Even numbers give EventReview and odd ones EventPush, so there are 11 gifts of each. Together
  // they hold 22 * 100 = 2200 gold and 22 * 5 = 110 chips.
  for (int i = 0; i < 22; ++i)
    sendGift(account, tables, i % 2 ? Place::EventPush : Place::EventReview, Goods().AddGold(100).AddChip(5));
}

void winTheDay(PlayerState& account) {
  account.record_info.DailyWorld = account.record_info.DailyWorldWin = 3;
  account.exp_info.ExpWorldWin = 3;
}

void play(TourDriver& player) {
  // winTheDay comes after dayBegun, since beginning a day resets the counts that it sets. The
  // counts are needed for the reward of Mission1 further down.
  player.arrive(Preparation(fillMailbox) + prepared::heroesAt(10, 10) + dayBegun + winTheDay).wait(6).look("home");
  // The picture has to be taken between hold() and letGo(), while the panel is still pressed.
  player.hold("NamePanel", 0.5f).look("sync").letGo();
  player.go("NoticeButton").look("board-notices").go("Notice/Title0", 1.5f).look("notice");
  player.back().look("notices").go("MailTab").look("mail");
  player.go("ShowButtonObject").look("letter").back(1.5f);
  player.go("GetAllButton", 1.5f).look("no-mail").go("HistoryTab").look("history").back().look("home-with-mods");
  player.go("Menu/Missions").look("missions").go("Mission1/RewardButton", 0.4f).look("mission-taken").back();
  // After the change of day the missions are opened and left once before the picture, so the
  // picture shows their second opening.
  player.passTime(std::chrono::days(1)).go("Menu/Missions", 1.5f).back();
  player.go("Menu/Missions").look("missions-next-day");
}

// Leaves the account one battle short: DailyWorld goes from 2 to 3 with the next one, and the 4
// makes it the fifth battle that spendADay() expects to earn a point. event_word_completion has to
// hold a value by now.
void lackOneBattle(PlayerState& account) {
  account.record_info.DailyWorld = 2;
  account.event_word_completion->d_w = 4;
}

// Completes a mission and earns a word point with one battle. The day's progress must survive a restart.
void spendADay(TourDriver& player) {
  player.arrive(prepared::heroesAt(10, 10) + dayBegun + lackOneBattle);
  player.go("NoticeButton").go("Notice/Title0", 1.5f).back().go("MailTab").go("GetButtonObject").back();
  player.go("Battles/World", 1).go("Stages/Stage1", 1).go("BattleButton", 0).untilLoading().awaitResult();
  // The button on the toast leads from the result straight to the missions, which is why Mission1
  // can be pressed next without going through the lobby.
  player.untilShown("Okbutton", 1.2f).look("toast");
  player.go("Okbutton", 0).throughLoading(1.5f).look("toast-followed").go("Mission1/RewardButton").back();
  player.go("Shop").go("NormalBallButton").go("OpenButton", 10).back(1.5f).back();

  // Collects what the day has brought in one tuple, so that a single comparison covers it all. The
  // values are copied as plain numbers and stay as they were when the client logs in again.
  const auto earnings = [] {
    const UserData& user = *UserData::Instance();
    return std::tuple(int(user.Gold), int(user.Chip), int(user.Ball), UserRecord::Instance()->TotalAttendance,
                      EventRecord::Instance()->GetTotalPoint(), NoticeView::hasUnread());
  };
  // Taken after the ball has been opened, so that its price and its contents have to survive the
  // restart too.
  const auto before = earnings();
  // Without this check the comparison below would also hold if no point had been earned at all, as
  // 0 equals 0.
  player.expect(EventRecord::Instance()->GetTotalPoint() == 1, "the fifth battle earns a point");
  player.logInAgain().look("same-day-again");
  player.expect(earnings() == before, "a restart keeps the day");
  // The login is on the same day, so there is nothing to close, and closeLoginPopups() isn't
  // called here as it is on other roads.
  player.expect(!engine::findShown("PackagePopup"), "a second login brings no popups");
}

// Needs no prepared account, since the gallery is opened directly as a scene. Hold has to be let
// go before the combo box is pressed.
void tryWidgets(TourDriver& player) {
  player.arrive().openScene("Gallery").go("Tabs/Widgets").go("Roll", 2).go("Pager/Next").go("Stepper/More");
  player.hold("Hold", 0.5f).look("widgets").letGo().go("Combos/ComboBox").look("combo-box");
  player.go("Curtain/Open").look("curtain").go("Screen/Back");
}

const TourScript road(TourScript::Lobby, "lobby", play);
const TourScript day(TourScript::Lobby, "day", spendADay);
const TourScript widgets(TourScript::Tools, "widgets", tryWidgets);

}  // namespace

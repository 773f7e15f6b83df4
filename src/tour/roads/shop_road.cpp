// Shop with its balls, research, and the events with the popups of the login.
#include "server/account.h"
#include "server/calendar.h"
#include "server/game_server.h"
#include "tour/tour_script.h"

namespace {

using std::chrono::days;

// Lets days pass until the shop offers Maren's skins, of which there are two.
void passToMarensDay(TourDriver& player) {
  // The shop takes the hero at position today() modulo the number of heroes. With the heroes 2, 3,
  // 1 and today() = 7, position 1 holds hero 3 and position 2 holds hero 1, so one day has to
  // pass. If it is Maren's day already, it is 0. The search ends only if hero 1 is in the list.
  int ahead = 0;
  // The count is captured by reference and read right afterwards, so atServer() has to have run
  // the function before it returns.
  player.atServer([&ahead](GameServer& game) {
    const std::vector<int>& heroes = game.tables.heroes;
    while (heroes[std::size_t(today() + ahead) % heroes.size()] != 1) ++ahead;
  });
  player.passTime(days(ahead));
}

void openBalls(TourDriver& player) {
  // Starting from 28, with one ball for each press, the second super ball opened below is the
  // thirtieth. It is the one in the picture "hero-inside".
  player.arrive(prepared::rich() + [](Account& account) { account.open_ball_super = 28; });
  player.go("Shop").look("shop").go("NormalBallButton").go("PlusButton").go("PlusButton").look("three-balls");
  // The waits add up to the moments of the opening: the ball lands after 0.95 seconds, cracks
  // after 1.85, bursts after 2.3 and shows its page after 3.1. The super balls below use 1.85 and
  // 3.1 again, so a change to the animation concerns all of these numbers.
  player.go("OpenButton", 0.95f).look("ball-lands").wait(0.9f).look("ball-cracks").wait(0.45f).look("ball-bursts");
  player.wait(0.8f).look("ball-page").wait(1.8f).look("first-of-three").wait(12).look("third-of-three");
  player.go("Buttons/Leave", 1.5f).look("summary").back(1);
  player.go("SuperBallButton").look("super-ball").go("DropInfo").look("chances").back();
  player.go("OpenButton", 3.1f).look("super-ball-page").wait(7).back(1.5f);
  player.go("OpenButton", 1.85f).look("hero-inside").wait(1.2f).look("hero-page").wait(7).look("hero-card").back(1.5f);
  // 1.5 seconds are before the ball bursts, so back() interrupts the opening.
  player.go("OpenButton", 1.5f).back(4).look("left-in-the-middle");
}

void buy(TourDriver& player) {
  // The days pass before arrive(), so the player logs in when the shop already offers the skins.
  passToMarensDay(player);
  player.arrive([](Account& account) { account.ball_super = 20; });
  player.go("Shop").go("TodayHeroNext").look("todays-skin").go("PurchaseButton").go("Face2").look("too-dear");
  // Face2 is pressed a second time to take back the choice that was too dear. Only then can the
  // skin be bought with the 20 super balls of the account.
  player.go("Face2").go("TodayHeroBuyButton").look("bought").go("OkButton");
  player.go("super_balls_35").look("pack").go("Withdrawal").look("terms").go("TermsClose").back();
  player.go("Superpass").look("super-pass").back();
  player.go("PurchaseButton").go("TopRank", 1.5f).look("in-the-book").back().look("back-from-the-book");
}

// Goal102 is only traced, while Goal101 is really researched, for which the account has four mods
// 101. The goals of heroes and banners are researched in their own tabs.
void research(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::stagesCompleted(15) + prepared::owning(Goods().AddMod(101, 4)));
  player.go("Menu/Research").go("Goal102/InfoButton").go("Goal101/InfoButton").look("mods");
  player.go("Goal102/TraceButton").look("where-to-get-it").go("OkButton");
  player.go("Goal101/ResearchButton", 0.6f).look("eureka").wait(2);
  player.go("HeroTab").look("heroes").go("Goal505/InfoButton").go("Goal505/ResearchButton", 3).look("new-hero");
  player.go("SkinTab").go("Goal301/Reward", 1.5f).look("skin-in-the-book").back();
  player.go("Goal301/InfoButton").look("skins");
  player.go("BannerTab").go("Goal401/InfoButton").go("Goal401/ResearchButton", 3).go("Goal401/EquipButton");
  player.go("Goal402/Reward").look("banners").go("EtcTab").look("others");
}

// What keepUp() works with is set before it, what it might change is set after it. The day is put
// back to yesterday, so that keepUp() begins a new one.
void takePartInEvents(Account& account, const GameTables& tables) {
  account.created = engine::Date::utcNow();
  account.superPassEnd = engine::Date::utcNow() + days(12);
  account.school_record_info.TotalAttendance = 2;
  account.day = today() - 1;
  account.app_review.clear();
  keepUp(account, tables);
  account.event_word_completion = EventWordCompletionInfo{.t_p = 2, .e_c = 9, .w_c_l = {}, .d_w = 5, .d_l = 2};
  // The account gets the full number of battles for the gift, because joinEvents() claims it
  // without fighting.
  account.event_fools_day->l_p = EventFoolsDay::battlesForGift;
}

void joinEvents(TourDriver& player) {
  const engine::Date now = engine::Date::utcNow();
  // Goes to the first of April of the next year, which is ahead on any day. Subtracting the start
  // of today gives whole days, so the time of day stays: from 10 March at 15:00 it leads to 1
  // April at 15:00.
  player.passTime(engine::Date(now.parts().year + 1, 4, 1) - now.startOfDay());
  // The popups of the login are what this part visits, so they aren't closed on arrival. The
  // account is prepared after the jump in time, so today() already means the day in April.
  player.arriveAmidPopups(takePartInEvents).wait(1).look("words");
  player.go("Exchange0").go("YesButton", 1.5f).go("OkButton").go("Word0/Take").go("YesButton", 1.5f).go("OkButton");
  player.look("word-taken").go("ReviewBanner").look("review").go("PushBanner").look("news");
  player.go("AprilFoolBanner").look("april-fool").go("Claim").go("YesButton").go("OkButton");
  player.back(1.5f).look("attendance").back(1).look("board");
  player.go("Offers/Package").look("starter-package").go("FairBanner").look("fair-package");
  player.go("SuperPassBanner").look("super-pass").back();
  player.go("AprilFoolButton", 4).look("fools-box").back(1.5f).look("countdown");
}

const TourScript balls(TourScript::Shop, "balls", openBalls);
const TourScript store(TourScript::Shop, "store", buy);
const TourScript goals(TourScript::Shop, "research", research);
const TourScript events(TourScript::Shop, "events", joinEvents);

}  // namespace

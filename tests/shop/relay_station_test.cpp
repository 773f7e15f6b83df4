/*
 * Plays the shop screen: opening balls singly or in a run, looking at products, and buying the
 * hero of the day. A test prepares the account and often the clock, enters through the lobby,
 * presses buttons by name, then compares what the screen and the client's data show with the
 * stored account. Balls are opened by BallOpen requests with an animation around them, so several
 * tests turn on the moment at which the player leaves or a reply arrives. Their waits have to
 * cover both the reply and the motion.
 */
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "engine/net/network_faults.h"
#include "engine/ui/canvas.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/drops/drop_item_popup_manager.h"
#include "rewards/history/reward_history.h"
#include "screen_test.h"
#include "server/calendar.h"
#include "shop/relay_station_today_hero.h"
#include "shop/shop_requests.h"
#include "tour/unreliable_network.h"

using namespace engine;

namespace {

struct RelayStationTest : ScreenTest {
  void enterShop(int balls, int superBalls, const Preparation& more = {}) {
    enterLobby(more + [=](PlayerState& account) { account.ball = balls, account.ball_super = superBalls; });
    go("Shop");
  }

  // Enters on a day when Maren is today's hero. She has a rare skin and a legendary one.
  void enterOnMarensDay(int superBalls, const Preparation& more = {}) {
    // Noon keeps the test away from midnight, when the hero would change. The clock function holds
    // its own copy of now, so it has to be set again after each added day, until heroOfTheDay
    // gives 1.
    Date now = Date::utcNow().startOfDay() + std::chrono::hours(12);
    for (setWallClock([=] { return now; }); heroOfTheDay(game->tables) != 1; setWallClock([=] { return now; }))
      now = now + std::chrono::days(1);
    enterShop(0, superBalls, more);
  }

  // The assertion ends only this helper: after a timeout the calling test goes on, with the
  // failure noted.
  void untilCards(const std::string& count) {
    ASSERT_TRUE(app->runUntil([&] { return isShown("remainCountText") && textAt("remainCountText") == count; }))
        << count;
  }

  static bool isTopBarUsable() {
    return TopPanel::Instance->object().get<CanvasGroup>()->alpha == 1 && !TopPanel::Instance->Mask->active();
  }
};

// Takes hero 1 out of the account and puts 3 in her place in the lineups, so that none of them
// names a hero who isn't owned. It has to come after prepared::allHeroes(), which would bring her
// back.
void lacksMaren(PlayerState& account) {
  std::erase_if(account.hero_info, [&](const HeroInfo& hero) { return &hero == account.findHero(1); });
  for (int kind = 0; kind < LineupManager::MAX; ++kind)
    std::ranges::replace(account.lineup(LineupManager::KIND(kind)), 1, 3);
}

}  // namespace

TEST_F(RelayStationTest, BallCountStaysWithinOwnedBalls) {
  // With three normal balls the owned number is the limit. The 150 super balls exceed the 99 at
  // which the count stops further down.
  enterShop(3, 150);
  for (const char* button : {"MinusButton", "PlusButton", "AutoButton"})
    EXPECT_NE(press(button), "") << button << " before a ball is chosen";
  // From "All", plus and minus both lead to 1, and so does choosing the other ball.
  const std::pair<const char*, const char*> steps[] = {
      {"NormalBallButton", "1"}, {"PlusButton", "2"},     {"PlusButton", "3"},   {"MinusButton", "2"},
      {"AutoButton", "All"},     {"PlusButton", "1"},     {"AutoButton", "All"}, {"MinusButton", "1"},
      {"AutoButton", "All"},     {"SuperBallButton", "1"}};
  for (const auto& [button, count] : steps) {
    go(button, 0.1f);
    EXPECT_EQ(textAt("AutoText"), count) << button;
    // press() returns an empty text on success, so a non-empty one means that the button refuses
    // at this end of the range.
    if (textAt("AutoText") == "1") EXPECT_NE(press("MinusButton"), "");
    if (textAt("AutoText") == "3") EXPECT_NE(press("PlusButton"), "") << "the player has three";
  }

  // Super balls were chosen last, so the held button counts up from 1 and has to stop at 99, not
  // at 150.
  ASSERT_EQ(hold("PlusButton"), "");
  wait(12);
  EXPECT_EQ(textAt("AutoText"), "99");
  // Leaving has to end the repetition and reset the count, or the single press after the return
  // would not give 2.
  back();  // while the button is held
  letGo();
  go("Shop");
  go("SuperBallButton");
  go("PlusButton");
  EXPECT_EQ(textAt("AutoText"), "2");
}

TEST_F(RelayStationTest, RunCountsBallsAndShowsSummary) {
  enterShop(5, 0);
  EXPECT_NE(press("OpenButton"), "") << "no ball is chosen";
  go("SuperBallButton");
  go("OpenButton");
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(27));

  for (const char* button : {"NormalBallButton", "PlusButton", "PlusButton", "OpenButton"}) go(button, 0.1f);
  for (const char* count : {"1/3", "2/3", "3/3"}) untilCards(count);
  wait(10);
  EXPECT_EQ(stored().ball, 2) << "it stops by itself";
  back(1.5f);
  EXPECT_EQ(textAt("OpenCount"), "-3");
  back(1);
  EXPECT_TRUE(isTopBarUsable());
  EXPECT_EQ(UserData::Instance()->Gold, stored().gold);
  EXPECT_EQ(UserData::Instance()->Chip, stored().chip);

  // The run took three of five balls. This opening leaves 1 and the next one takes the last, so
  // ReOpen finds nothing to open.
  go("OpenButton", 10);
  EXPECT_EQ(textAt("remainCountText"), "1");
  back(0.3f);
  EXPECT_FALSE(isShown("BallDirectingGroup")) << "the cards fade, and what lies behind them is seen";
  wait(1);
  EXPECT_FALSE(isShown("rewardHistory")) << "not for one ball";

  go("OpenButton", 10);
  go("ReOpen", 1.5f);
  EXPECT_FALSE(isShown("remainCountText")) << "none is left";
  look();
}

TEST_F(RelayStationTest, RunWithAllBallsCountsToLast) {
  enterShop(2, 0);
  // "All" is resolved to the two balls owned, so the cards read 1/2 and 2/2.
  for (const char* button : {"NormalBallButton", "AutoButton", "OpenButton"}) go(button, 0.1f);
  for (const char* count : {"1/2", "2/2"}) untilCards(count);
  wait(10);
  EXPECT_TRUE(isShown("remainCountText"));
  look();
}

TEST_F(RelayStationTest, RunCanBeStoppedBeforeNextReply) {
  enterShop(9, 0);
  int balls = 9;
  // In the second round the reply stays out for 12 seconds, until the notice about the connection
  // appears. It has to be closed before Leave is pressed.
  for (const bool isVeryLate : {false, true}) {
    for (const char* button : {"NormalBallButton", "PlusButton", "PlusButton", "OpenButton"}) go(button, 0.1f);
    untilCards("1/3");
    // Shared, because the fault function keeps its own copy of the pointer and has to see the
    // change made below.
    const auto isDue = std::make_shared<bool>(false);
    http::setNetworkFaults(
        [isDue](const std::string&) { return http::NetworkFault{.isDue = [isDue] { return *isDue; }}; });
    // The first ball is open and the second is already requested; its reply is held back until
    // isDue is true.
    ASSERT_TRUE(app->runUntil([] { return HttpAgent::awaited<BallOpen>(); }));
    if (isVeryLate) {
      app->runFor(12);
      EXPECT_EQ(press("OkButton"), "") << "the notice about the connection";
      app->runFor(0.5f);
    }
    EXPECT_EQ(press("Leave"), "");
    *isDue = true;
    wait(10);
    http::setNetworkFaults({});
    // Two balls are gone, not three: the second was requested before Leave was pressed, the third
    // isn't requested any more. So 9 becomes 7, then 5.
    EXPECT_EQ(stored().ball, balls -= 2);
    EXPECT_EQ(textAt("remainCountText"), std::to_string(balls));
    back(1.5f);
    back(1);
  }
}

TEST_F(RelayStationTest, LeavingDuringOpeningCleansUp) {
  enterShop(9, 0);
  int balls = 9;
  // Seconds between the press and the leaving. The ball is spent in each case, so the count goes
  // 8, 7, 6, 5 although the view is gone.
  for (const float moment : {0.f, 0.3f, 2.f, 3.2f}) {
    go("NormalBallButton");
    ASSERT_EQ(press("OpenButton"), "");
    if (moment > 0) wait(moment);
    UIViewManager::Instance()->PopView();
    wait(1);
    EXPECT_EQ(UserData::Instance()->Ball, --balls) << moment;
    EXPECT_TRUE(isTopBarUsable()) << moment;
    EXPECT_FALSE(findFirst<PopupReward>()) << moment;
    go("Shop");
    EXPECT_FALSE(isShown("BallDirectingGroup")) << moment;
  }
}

TEST_F(RelayStationTest, RunEndsWhenShopIsLeft) {
  enterShop(9, 0);
  for (const char* button : {"NormalBallButton", "PlusButton", "PlusButton", "OpenButton"}) go(button, 0.1f);
  untilCards("1/3");
  {
    // The line is slow only within this block. The wait lets the late reply come in while the shop
    // is closed: it still costs the second ball, but must not open a popup or request the third,
    // hence 9 - 2 = 7.
    const SlowNetwork line(3);
    ASSERT_TRUE(app->runUntil([] { return HttpAgent::awaited<BallOpen>(); }));
    UIViewManager::Instance()->PopView();  // as an invitation can do at any time
    wait(10);
  }
  EXPECT_FALSE(findFirst<PopupReward>());
  EXPECT_EQ(stored().ball, 7);
  go("Shop");
  go("NormalBallButton");
  go("OpenButton");
}

TEST_F(RelayStationTest, ChancesCloseForDetailsAndBall) {
  enterShop(0, 1);
  go("SuperBallButton");
  for (const char* button : {"super_balls_35", "OpenButton"}) {
    go("DropInfo");
    EXPECT_TRUE(DropItemPopupManager::isShown());
    go(button);
    EXPECT_FALSE(DropItemPopupManager::isShown()) << button;
    back();
  }
}

TEST_F(RelayStationTest, ThirtiethSuperBallBringsHero) {
  enterShop(0, 1, [](PlayerState& account) { account.open_ball_super = 29; });
  EXPECT_TRUE(isShown("SuperballPiece"));
  go("SuperBallButton");
  go("OpenButton", 2);
  EXPECT_TRUE(isShown("SuperBallSpecialEffect"));
  wait(10);
  back(1.5f);
  EXPECT_FALSE(isShown("SuperballPiece"));
}

TEST_F(RelayStationTest, LastHeroFromBallIsOwnedAtOnce) {
  // Maren is the one hero missing and the next super ball is the thirtieth, so the hero it brings
  // can only be her, whatever the dice say.
  enterOnMarensDay(1, prepared::allHeroes() + lacksMaren + [](PlayerState& account) { account.open_ball_super = 29; });
  EXPECT_FALSE(isShown("TodayHeroOwn"));
  go("SuperBallButton");
  go("DropInfo");
  EXPECT_TRUE(isShown("SuperballPanel"));
  go("OpenButton", 12);
  back(1.5f);
  go("DropInfo");
  EXPECT_FALSE(isShown("SuperballPanel"));
  go("TodayHeroButton");
  // The brackets belong to the tags around the number, so a price such as 10 would not match.
  EXPECT_NE(textAt("TodayHeroAllPrice").find(">0<"), std::string::npos) << "the offer knows it";
}

TEST_F(RelayStationTest, TodaysHeroIsSoldWithChosenSkins) {
  enterOnMarensDay(20, lacksMaren);
  const Ref<RelayStationTodayHero> card = findFirst<RelayStationTodayHero>();
  ASSERT_EQ(drag("TodayHeroButton", {-120, 0}), "");
  wait();
  EXPECT_EQ(card->TodayHeroIndex, 1u);
  go("PurchaseButton");
  // 0 stands for the hero herself, 1 and 4 for her skins. Face0 to Face2 follow this order.
  EXPECT_EQ(card->TodayHeroSkinIdList, (std::vector{0, 1, 4}));

  go("Face2");  // the hero and both skins: 9 + 9 + 29 super balls
  EXPECT_NE(textAt("TodayHeroAllPrice").find(">47<"), std::string::npos);
  go("TodayHeroBuyButton");
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(36));
  // Without the skin for 29 the price is 9 + 9 = 18, which 20 super balls cover. Taking out Face0
  // as well leaves a skin for a hero who isn't owned, and that is refused.
  go("Face2");
  go("Face0");
  go("TodayHeroBuyButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("TODAY_HERO_BUY_ERROR"));

  // With the hero chosen again the purchase goes through at 18, and 20 - 18 = 2 super balls
  // remain.
  go("Face0");
  go("TodayHeroBuyButton");
  EXPECT_NE(takeBoxText().find("Maren, "), std::string::npos);
  EXPECT_TRUE(HeroData::GET(1)->IsOwn);
  EXPECT_EQ(stored().skin_list, std::vector{1});
  EXPECT_EQ(UserData::Instance()->BallSuper, 2);
  EXPECT_TRUE(isShown("TodayHeroOwn"));
  go("TodayHeroButton");
  EXPECT_NE(textAt("TodayHeroAllPrice").find(">0<"), std::string::npos) << "she isn't sold twice";
}

TEST_F(RelayStationTest, TodaysHeroChangesWithDay) {
  enterOnMarensDay(20, prepared::allHeroes() + lacksMaren);
  go("PurchaseButton");
  // The offer is already open when the day changes, so buying has to be refused instead of selling
  // yesterday's hero.
  const Date tomorrow = UserData::Instance()->StandardTime + fromSeconds(60);
  setWallClock([=] { return tomorrow; });
  go("TodayHeroBuyButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("TIME_UPDATE"));
  go("Shop");
  EXPECT_EQ(findFirst<RelayStationTodayHero>()->TodayHeroId, heroOfTheDay(game->tables));
}

TEST_F(RelayStationTest, HeroAloneHasServerPrice) {
  enterOnMarensDay(20, lacksMaren);
  UIDataManager::Instance()->TodayHeroPrice = 12;
  go("PurchaseButton");
  EXPECT_NE(textAt("TodayHeroAllPrice").find(">12<"), std::string::npos);
  // One more than the 20 super balls owned, so the refusal comes before YesButton is offered.
  UIDataManager::Instance()->TodayHeroPrice = 21;
  go("HeroOnly");
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(36)) << "without a question";
  UIDataManager::Instance()->TodayHeroPrice = 12;
  go("HeroOnly");
  go("YesButton");
  EXPECT_TRUE(stored().findHero(1));
  EXPECT_TRUE(stored().skin_list.empty());

  go("OkButton");
  back();
  // lacksMaren took her out of the lineups, so a count of 1 shows that she was added, and not
  // twice.
  for (const char* button :
       {"Battles/World", "Stages/Stage1", "LineupButton", "Infos/Slot3", "Content/maren", "Content/maren"})
    go(button, 1);
  back(1.5f);
  EXPECT_EQ(std::ranges::count(stored().lineup(LineupManager::WORLD), 1), 1) << "she can be lined up at once";
}

TEST_F(RelayStationTest, HeroWithoutSkinsOnSaleHasOneButton) {
  // Both skins are owned already, so the hero alone is the whole offer and a second button would
  // mean the same.
  enterOnMarensDay(20, Preparation(lacksMaren) + [](PlayerState& account) { account.skin_list = {1, 4}; });
  go("PurchaseButton");
  EXPECT_TRUE(isShown("TodayHeroBuyButton"));
  EXPECT_FALSE(isShown("HeroOnly"));
}

TEST_F(RelayStationTest, LobbyOpensShopOnProduct) {
  enterLobby();
  // With product 2 bought, the lobby offers the next pack, where 35 doubled is 70, and the First
  // mark of super_balls_10 is gone.
  UserData::Instance()->SetPurchaseProduct(2);
  // A little less than eight days is left by the time the text is made, so it says 7.
  UserData::Instance()->UpdateSuperPassTime((Date::utcNow() + std::chrono::days(8)).toUnix());
  go("SuperballFirstBuy");
  EXPECT_NE(textAt("DetailProductRewardText").find("70"), std::string::npos) << "the second pack, doubled";
  // No waiting here: the check has to see the very first frames, as a flash would be over later.
  go("Withdrawal", 0);
  app->frame();
  EXPECT_EQ(findShown("ProductDetail")->get<CanvasGroup>()->alpha, 1) << "the shop flashes up behind it";
  EXPECT_NE(textAt("WithdrawalText"), "");
  go("TermsClose");
  EXPECT_TRUE(isShown("DetailProduct"));
  back();
  EXPECT_FALSE(isShown("super_balls_10/First"));
  go("Superpass");
  EXPECT_NE(textAt("DetailSuperPassRepurchase").find("7 days left"), std::string::npos);
  back();

  go("PurchaseButton");
  go("TopRank", 1.5f);
  ASSERT_EQ(UIViewManager::Instance()->NowView(), View::book);
  back(1.5f);
  EXPECT_FALSE(isShown("DetailProduct")) << "what it was opened for is done";
}

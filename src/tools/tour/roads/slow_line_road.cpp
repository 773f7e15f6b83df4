// A player who presses everything twice, as the server takes its time to answer. Nothing may be paid or asked for
// twice, and nothing may get lost on the way home.
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/game_server.h"
#include "tools/tour/account_differences.h"
#include "tools/tour/bad_line.h"
#include "tools/tour/road.h"

namespace {

using engine::press;

// Times its presses by the delay of the line. The double presses end in `settle`, which waits for
// the replies and looks for error boxes; `agree` then compares the client's account with the
// server's. Copies share one traveller, as `player` is a reference.
class Impatient {
 public:
  Impatient(Traveller& traveller, float delay) : player(traveller), delay_(delay) {}

  // The second press comes when the reply is nearly there.
  Impatient& twice(const std::string& button) {
    // With a delay of 1.5 seconds the second press comes after 1.2, which is 0.3 before the reply.
    player.go(button, delay_ * 0.8f);
    (void)press(button);  // which may wait by now
    return settle();
  }
  Impatient& twiceWithYes(const std::string& button) {
    player.go(button).go("YesButton", delay_ * 0.8f);
    // An empty result means that the press was accepted, so the question gets time to open again.
    // If the button refused, there is nothing to wait for.
    if (press(button).empty()) player.wait(Traveller::usualPause);
    (void)press("YesButton");
    return settle();
  }
  Impatient& settle(float more = 0.7f) {
    // `more` is added to the delay: 1.5 + 0.7 makes 2.2 seconds. A request that was wrongly sent
    // twice would by then show its error in a box, for example that a reward was already taken.
    // The texts come from `Lang`, so the check holds in whichever language is set.
    player.wait(delay_ + more);
    for (const engine::Ref<PopupMessage>& box : engine::findAll<PopupMessage>())
      for (const Error error : {Error::BadRequest, Error::NotFound, Error::NotOwned, Error::AlreadyTaken,
                                Error::NotReached, Error::NotEnoughGold, Error::HeroBusy, Error::InClan})
        player.expect(box->Desc->text() != Lang::ERROR_MSG(int(error)), "no box says " + Lang::ERROR_MSG(int(error)));
    return *this;
  }
  Impatient& agree() {
    // The wait lets late replies arrive before the accounts are compared. The differences are
    // gathered into one message, so a failure names them together.
    player.wait(1).atServer([this](GameServer& game) {
      std::string all;
      for (const std::string& difference : accountDifferences(game)) all += "\n" + difference;
      player.expect(all.empty(), "both ends agree:" + all);
    });
    return *this;
  }

  Traveller& player;

 private:
  const float delay_;
};

// Provides what the later steps collect: wins of the day for a mission, and four letters, so that
// some are left for GetAllButton after one was taken singly.
void earn(Account& account, const GameTables& tables) {
  keepUp(account, tables);
  account.record_info.DailyWorld = account.record_info.DailyWorldWin = 3;
  account.exp_info.ExpWorldWin = 3;
  for (int i = 0; i < 4; ++i) account.send(RecordTypes::Place::EventPush, Goods().AddGold(100).AddChip(5));
  account.league.points = 60;
  account.hero(1).r = account.hero(1).t = 50;
}

void inTheLobby(Impatient hand) {
  Traveller& player = hand.player;
  player.go("NoticeButton", 1).wait(3);
  hand.twice("Notice/Title0");
  player.back(1.5f);
  // One step back closes one box. Had both presses opened the letter, a second box would still be
  // there.
  player.expect(!engine::findFirst<PopupMessage>(), "the letter was opened once");
  player.go("MailTab", 4);
  hand.twice("GetButtonObject").twice("GetAllButton").settle(4);
  player.back(1.2f).go("Menu/Missions", 1.2f);
  hand.twice("Mission1/RewardButton");
  player.back(1.2f);
  hand.agree();
}

// Takes two upgrades, a skin, a spray and an item in turn; the accounts are compared once at the
// end.
void withHeroes(Impatient hand) {
  Traveller& player = hand.player;
  player.go("Menu/Heroes", 2.5f).go("Content/tobin").go("MenusPanel/Upgrade").go("RankUp");
  hand.twice("UpgradePanel/Apply").settle(3);
  player.go("UpgradePanel/Cancel").go("Content/maren").go("MenusPanel/Upgrade").go("TechOverclock");
  hand.twice("UpgradePanel/Apply").settle(3);
  player.go("UpgradePanel/Cancel").go("MenusPanel/Skin").go("Content/Skin4", 1.5f);
  hand.twice("SkinPanel/Apply");
  player.go("MenusPanel/Spray").go("Content/Spray2", 1.5f);
  // Another colour and the first again, while the server still thinks.
  player.go("SprayPanel/Apply", 0.1f);
  // Only 0.1 seconds have passed, so even the fastest line, at 0.3, hasn't answered the first
  // Apply. Each press is tried only if the one before was accepted, so a button that waits ends
  // the chain.
  if (press("Content/Spray3").empty() && press("Content/Spray2").empty()) (void)press("SprayPanel/Apply");
  hand.settle();
  player.go("ItemSlot", 1).go("Tile 0");
  hand.twiceWithYes("EquipButton").settle(1.5f);
  player.back(1.2f);
  hand.agree();
}

// The longer `settle` after OpenButton leaves time for what is shown before the steps back.
void inTheShop(Impatient hand) {
  Traveller& player = hand.player;
  player.go("Shop", 1.2f).go("NormalBallButton");
  hand.twice("OpenButton").settle(8);
  player.back(1.5f).back(1.2f).go("Menu/Research", 1.2f);
  player.go("Goal101/InfoButton");
  hand.twice("Goal101/ResearchButton").settle(2.5f);
  player.back(1.2f);
  hand.agree();
}

void onTheMap(Impatient hand) {
  Traveller& player = hand.player;
  player.go("Against others/League", 1.5f).wait(4).go("RankListButton").wait(4).go("Top1", 4);
  hand.twiceWithYes("AnalysisButton");
  player.back(1.2f);
  hand.agree();
}

// Whoever goes home while something is under way finds it done.
void goHomeAtOnce(Impatient hand) {
  Traveller& player = hand.player;
  player.go("Battles/World", 1).go("Stages/Stage1", 1).go("BattleButton", 0).untilLoading().awaitResult();
  // The request for the next battle is still under way when homeButton is pressed. The battle must
  // nevertheless load and reach its result, and the way home is taken after that.
  player.go("startButton", 0.1f);
  (void)press("homeButton");
  player.untilLoading().awaitResult().go("homeButton", 0).throughLoading(4);
  hand.agree();
}

// A road takes a plain function pointer, which can't carry a delay. As a template argument, each
// delay gets a function of its own: travel<15> waits 1.5 seconds.
template <int tenths>
void travel(Traveller& player) {
  player.arrive(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(22, 24) + prepared::stocked(3) +
                prepared::stagesCompleted(15) + prepared::owning(Goods().AddSkin(4)) + earn);
  // Made after `arrive`, so the preparation isn't slowed, and in force until this function ends.
  // `hand` needs the same delay, as its presses and waits are timed by it.
  const SlowLine line(tenths / 10.0);
  const Impatient hand(player, tenths / 10.f);
  inTheLobby(hand);
  withHeroes(hand);
  inTheShop(hand);
  onTheMap(hand);
  goHomeAtOnce(hand);
}

const Road brisk(Road::Tools, "slow-line-0.3", travel<3>);
const Road slow(Road::Tools, "slow-line-1.5", travel<15>);
const Road slower(Road::Tools, "slow-line-3", travel<30>);

}  // namespace

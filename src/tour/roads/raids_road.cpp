// War island: a raid that takes two tries, then the bosses of the other weekdays.
#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "rules/raid_bosses.h"
#include "tour/tour_script.h"

namespace {

using battle::hub;

// Looks only for dead parts of the boss. The boss itself has another kind and doesn't count, and a
// team without parts gives false. It reads the current battle, so it can be used only while there
// is one.
bool isPartBroken() {
  return std::ranges::any_of(hub()->unitController->redTeam, [](const BattleUnit& each) {
    return each.Kind == Unit::KIND::SUPERMONSTER_PARTS && each.IsDie();
  });
}

// With 90 to begin with, the raid of beatInTwoTries() is enough to fill the fellowship, whose
// reward is then collected.
void nearlyFriends(PlayerState& account) {
  account.record_info.FellowshipSummonExp = 90;
  account.record_info.extraDailyPlays = 2;
}

void askAround(TourDriver& player) {
  player.go("AboutWeather").look("weather").back().go("DropItemButton").look("drops").back();
  player.go("RankingInfoButton", 1.5f).look("ranking").back();
}

// Loses the first try on purpose and wins the second against the same, wounded boss.
void beatInTwoTries(TourDriver& player) {
  player.go("BattleButton", 0).untilLoading().awaitFight(5).look("raid");
  player.until(isPartBroken, 0.3f).look("part-broken");
  // The time is cut to 3 only once a part is broken. Cut earlier, the battle would end before the
  // picture of the broken part could be taken.
  hub()->gameTimeManager->SetTimeLimit(3);
  player.awaitResult().look("out-of-time").go("ToUnitButton").look("deeds");
  player.go("exitButton", 0).throughLoading().go("ToSummon", 1.5f).look("wounded");
  askAround(player);
  // Unlike the first try, the second one asks a question, so YesButton has to be pressed before
  // loading begins.
  player.go("BattleButton", 2.2f)
      .go("YesButton", 0)
      .untilLoading()
      .awaitFight(1)
      .look("second-try")
      .awaitResult()
      .look("won");
  player.go("exitButton", 0)
      .throughLoading()
      .look("fellowship-full")
      .go("FellowshipSummonButton", 5)
      .look("fellowship-reward")
      .back(1);
}

// Visits the raid of a certain boss. The server chooses it, and the client gets it with the reply to the summoning.
void meet(TourDriver& player, int id) {
  // The prefab's name keeps the pictures of the bosses apart. The ID has to be in the table, as
  // the entry is used without a test.
  const std::string name = StageUnitScript::GET(id)->prefab;
  // This has to happen before SummonButton is pressed, because the reply to it already names the
  // boss.
  player.prepareAccount(player.nickname(), [id](PlayerState& account) { account.record_info.SummonID = id; });
  player.go("SummonButton", 1.5f).look(name + "-page");
  player.go("BattleButton", 0).untilLoading(0.6f).look(name + "-loading");
  player.throughLoading(1.3f).look(name + "-entrance").wait(9).look(name);
  // Leaves the battle without a result. The raid therefore stays open and has to be given up, or
  // the next boss couldn't be summoned.
  GameMaster::Instance()->ToWarIslandSelection();
  player.throughLoading().go("ToSummon", 1.5f).go("GiveUpButton").go("YesButton", 1.5f);
}

void play(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::heroesAt(25, 10) + nearlyFriends);
  // RankUp leads to a locked rank, so RankDown has to go back to the open one before anything can
  // be summoned.
  player.go("WarIsland/Button").look("island").go("ToSummon").look("choosing").go("RankUp").look("locked");
  player.go("RankDown").go("SummonButton", 1.5f).look("summoned");
  beatInTwoTries(player);

  player.go("ToSummon", 1.5f);
  // Each visit begins and ends on the page for summoning, with no raid open. The line above brings
  // the player there for the first one.
  for (const int id : {raidBoss::overdue, raidBoss::rubout, raidBoss::dogear, raidBoss::bookworm}) meet(player, id);
}

const TourScript road(TourScript::WarIsland, "raids", play);

}  // namespace

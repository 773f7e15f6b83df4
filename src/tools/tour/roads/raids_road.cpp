// The war island, and a raid that takes two tries; then the bosses of the other weekdays.
#include "app/game_master.h"
#include "battle/ai/stage_unit_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/setup/flow/battle_links.h"
#include "data/player/user_record.h"
#include "tools/tour/road.h"

namespace {

using battle_links::hub;

// The ids of the bosses are counted from here: `erratum` + 20 is 9420.
constexpr int erratum = 9400;

// One dead part in the red team is enough; the boss itself may live on.
bool isPartBroken() {
  return std::ranges::any_of(hub().unitController->redTeam, [](const BattleUnit& each) {
    return each.Kind == Unit::KIND::SUPERMONSTER_PARTS && each.IsDie();
  });
}

// Starts close to the goal, so that the raid won in `beatInTwoTries` fills the fellowship and its
// reward can be shown.
void nearlyFriends(Account& account) {
  account.record_info.FellowshipSummonExp = 90;
  account.record_info.extraDailyPlays = 2;
}

// The first try has to fail by time and not by defeat of the boss: after a part is broken, the
// limit is cut to 3. The second try then meets the wounded boss and is fought to its end.
void beatInTwoTries(Traveller& player) {
  player.go("BattleButton", 0).untilLoading().awaitFight(5).look("raid");
  player.until(isPartBroken, 0.3f).look("part-broken");
  hub().gameTimeManager->SetTimeLimit(3);
  player.awaitResult().look("out-of-time");
  player.go("exitButton", 0).throughLoading().go("ToSummon", 1.5f).look("wounded");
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

// Expects that the calendar already stands on this boss's day. The battle is left without a
// result, so the raid stays open, and the caller has to give it up before the next.
void meetTodaysBoss(Traveller& player, int id) {
  const std::string name = StageUnitScript::GET(id)->prefab;
  player.expect(UserRecord::Instance()->SummonID == id, "it is the day of " + name);
  player.go("SummonButton", 1.5f).look(name + "-page");
  player.go("BattleButton", 0).untilLoading().awaitFight(7).look(name);
  GameMaster::Instance()->ToWarIslandSelection();
  player.throughLoading().go("ToSummon", 1.5f);
}

void travel(Traveller& player) {
  player.arrive(prepared::rich() + prepared::heroesAt(25, 10) + nearlyFriends);
  player.go("WarIsland/Button").look("island").go("ToSummon").look("choosing").go("RankUp").look("locked");
  player.go("RankDown").go("SummonButton", 1.5f).look("summoned");
  beatInTwoTries(player);

  player.go("ToSummon", 1.5f);
  meetTodaysBoss(player, erratum + 20);
  // The days count from the boss before, not from the start: 1, 1 and 4 lead to days 1, 2 and 6
  // after the first. That stays within a week, so no weekday comes twice.
  for (const auto& [days, id] : {std::pair{1, erratum + 30}, {1, erratum + 40}, {4, erratum + 10}}) {
    player.passTime(std::chrono::days(days)).go("GiveUpButton").go("YesButton", 1.5f);
    meetTodaysBoss(player, id);
  }
}

const Road road(Road::WarIsland, "raids", travel);

}  // namespace

// World map without battles: a super ball, a weekly mission, drops and weather, explorations.
#include "server/account.h"
#include "server/calendar.h"
#include "tour/tour_script.h"

namespace {

// The next part, askAboutAChallenge(), presses a stage on the map, so this must end with the world
// map still open and no popup over it.
void takeBallAndMission(TourDriver& player) {
  player.go("Battles/World", 1).look("markers").go("People/Spark", 6).back(1);
  player.go("People/Spark").look("mission").back();
  player.go("People/Ann", 5).look("week-off").go("FocusArea", 1.5f);
}

// The first back() leaves the weather panel. Of the last two, one closes the drops and the other
// leaves the stage, so that explore() finds its buttons on the map again.
void askAboutAChallenge(TourDriver& player) {
  player.go("Stages/Stage3").go("EnvPanel").look("weather").back();
  player.go("DropItemButton").look("drops").back().back();
}

// Sends out two explorations, one with Far and one with Near. After the wait one of them is still
// away and can be stopped, while the other is back and can be collected. With the same choice for
// both, one of these two buttons would be missing.
void explore(TourDriver& player) {
  player.go("Explorations/History").go("Content/oda").go("Choice/Far").go("Answers/Yes");
  player.go("Content/corvin").look("exploration").go("Choice/Near").look("setting-out").go("Answers/Yes");
  // 61 minutes are just over an hour. The new login brings its popups again, and they have to be
  // closed before the map can be used.
  player.passTime(std::chrono::minutes(61)).logInAgain();
  closeLoginPopups(player.app());
  player.wait(6).go("Battles/World", 1).look("signpost").go("Explorations/History");
  player.go("Away/Stop").look("back-home").go("Answers/Yes");
  player.go("Back/Collect", 4).look("finds");
}

// The creation date is set before keepUp(), which works on the account as it finds it. The mission
// is written after it, so that keepUp() can't replace the entry.
void annHasAWeekOff(Account& account, const GameTables& tables) {
  account.stage(3).stage_now = 7;
  account.stage(3).stage_reward = true;
  account.created = engine::Date::utcNow();
  keepUp(account, tables);
  // at() needs an entry 1 that exists already. The assignment replaces the whole entry, so its
  // fields other than r go back to their defaults.
  account.worldMissions.at(1) = {.r = true};
}

void play(TourDriver& player) {
  // annHasAWeekOff comes last because it sets values of stage 3 itself, which stagesCompleted(3)
  // deals with too.
  player.arrive(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(3) +
                annHasAWeekOff);
  // The three parts share one screen: each goes on where the one before has stopped, so they can't
  // be reordered freely.
  takeBallAndMission(player);
  askAboutAChallenge(player);
  explore(player);
}

// Opens the popups about drops and weather from other screens than the map.
void openDropPopups(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::heroesAt(25, 10) + [](Account& account) {
    account.open_ball_super = 15;
    account.record_info.TotalDefenceRound = 18;
  });
  player.go("Shop").go("SuperBallButton").go("DropInfo").look("super-ball").back().back();
  player.go("WarIsland/Button").go("ToDefence").go("Weather").look("defence-weather").back();
  // The second back() leaves the defence, as ToSummon belongs to the island's own screen.
  player.go("DropItemButton").look("defence").back().back();
  player.go("ToSummon").go("SummonButton", 1.5f).go("AboutWeather").look("raid-weather").back();
  player.go("DropItemButton").look("raid");
}

// Each of the two roads begins with its own arrive(), so neither relies on what the other has
// done.
const TourScript road(TourScript::World, "errands", play), drops(TourScript::WarIsland, "drops", openDropPopups);

}  // namespace

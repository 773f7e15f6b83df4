// League: its pages, a battle that is won and its box, and the arenas of the other grades. Also a friendly battle in a
// clan.
#include "community/clan/clan_data.h"
#include "data/player/lineup_manager.h"
#include "server/account.h"
#include "server/game_server.h"
#include "tour/tour_script.h"

namespace {

// The drops are closed at the end, but the league page stays open, because winABox() presses its
// BattleButton.
void lookAround(TourDriver& player) {
  player.go("Against others/League", 1.5f).look("league");
  player.go("RankListButton").look("ranking").go("RulesButton").look("rules");
  player.go("Top1", 1.5f).look("platform");
  player.go("AnalysisButton").go("YesButton").look("analysis");
  player.go("DropItemButton").look("drops").back();
}

// Makes all rivals equally strong, so that the outcome is known whichever opponent the league chooses.
void meetOnly(int level, int points, TourDriver& player) {
  // Level and points are captured by value, so the function doesn't depend on the parameters of
  // meetOnly() while the server uses it. Rivals are changed in place, and those added later would
  // keep their own strength.
  player.atServer([=](GameServer& game) {
    for (Account& rival : game.rivals) {
      prepared::heroesAt(level, level).applyTo(rival, game.tables);
      rival.league.points = points;
    }
  });
}

void winABox(TourDriver& player) {
  // Rivals at level 5 stand against heroes prepared with heroesAt(18, 14), so the battle is won.
  // Their 50 points are close to the player's 60.
  meetOnly(5, 50, player);
  player.go("BattleButton", 0).untilLoading(0.6f).look("loading").throughLoading(0.6f).look("entrance");
  player.awaitFight(1).look("line-ups").wait(4).look("duel");
  player.awaitResult().look("result").go("exitButton", 0).throughLoading();
  player.go("Boxs/Box", 5).look("box").back(1).back(1);
}

// Plays the same opponent twice. The first battle is fought against the member as the server has
// made him, the second after his heroes have been raised.
void fightAFriend(TourDriver& player) {
  player.go("Clan/Button").go("Clan 0/Crest").go("Clan 0/Action/Join").go("YesButton").go("OkButton", 1);
  // The members arrive in a message after joining. Until the list is filled, there is no Person 1
  // to press.
  player.awaitMessage([] { return !ClanData::Instance()->connect_member_list.empty(); });
  player.go("MemberTab").go("Person 1").go("BattleButton", 0).untilLoading().awaitFight(3).look("friendly-battle");
  player.awaitResult().look("friendly-result");
  // The opponent's name isn't fixed here, so it is taken from the battle just fought. Heroes at 60
  // against the player's 18 turn the rematch into a defeat. The change has to be made before
  // startButton begins that battle.
  player.prepareAccount(LineupManager::Instance()->GetEnemyNickname(LineupManager::ENEMY::FRIENDLY),
                        prepared::heroesAt(60, 60));
  player.go("startButton", 0).untilLoading().awaitResult().look("friendly-defeat");
  player.go("exitButton", 0).throughLoading().look("back-in-the-clan");
}

void play(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::heroesAt(18, 14) + [](Account& account) { account.league.points = 60; });
  lookAround(player);
  winABox(player);
  fightAFriend(player);
}

// Visits the arenas of all grades with low-level heroes, who lose.
void climbTooFast(TourDriver& player) {
  // Returns a function that keeps its own copy of the points. A reference would be invalid by the
  // time the account is prepared, as the parameter is gone once havingPoints() has returned.
  const auto havingPoints = [](int points) { return [points](Account& account) { account.league.points = points; }; };
  // No heroes are prepared, so the player has just those of a new account, against rivals at level
  // 40.
  player.arrive(prepared::rich() + havingPoints(85));
  meetOnly(40, 85, player);
  player.go("Against others/League", 1.5f).go("BattleButton", 0).untilLoading().awaitResult().look("first-advice");
  // Only the first entry names std::pair. It settles the type, to which the braced entries after
  // it are converted.
  for (const auto& [points, arena] : {std::pair(200, "arena-b"), {500, "arena-a"}, {1100, "arena-s"}}) {
    meetOnly(40, points, player);
    // The player's points are set anew before each battle, so a defeat can't shift the grade. In
    // the second round, for example, player and rivals all have 500.
    player.prepareAccount(player.nickname(), havingPoints(points));
    player.go("startButton", 0).goWhenPossible("YesButton", 0).untilLoading().awaitFight(0.5f).look(arena);
    player.awaitResult();
  }
  // This is the fifth battle of the road, after the opening one and the three in the loop. The
  // rivals still have the 1100 points of the last round.
  player.go("startButton", 0).goWhenPossible("YesButton", 0).untilLoading().awaitResult().look("later-advice");
}

const TourScript road(TourScript::League, "league", play), arenas(TourScript::League, "arenas", climbTooFast);

}  // namespace

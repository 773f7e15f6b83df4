// World map: the first stage with all its parts and its boss; in the next one, one battle is left and one is lost.
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "engine/scene/world.h"
#include "tour/tour_script.h"
#include "tutorial/talk_event.h"

namespace {

bool isLineSpoken() {
  const engine::Ref<TalkEvent> box = engine::findFirst<TalkEvent>();
  return box && !box->isTyping();
}

void changeLineup(TourDriver& player) {
  player.go("LineupButton", 1).look("line-up");
  player.go("Infos/Slot3", 0.3f).go("Content/maren", 0.3f).go("Content/maren");
  player.go("FormationButton").look("formations").go("BackButton", 1.5f);
}

void winTwoParts(TourDriver& player) {
  player.go("BattleButton", 0).untilLoading(0.5f).look("loading");
  player.until(isLineSpoken, 0.2f).look("story");
  player.awaitFight(3).look("battle");
  player.go("BattleSlot2", 0.3f).look("hero-information").go("CloseInfoButton", 0);
  player.until([] { return battle::play()->isScroll; }, 1.5f).look("section-move");
  player.until([] { return battle::hub()->ResultWin->active(); }, 0.2f).look("victory");
  player.awaitResult().look("result");
  player.go("startButton", 0).untilLoading().awaitResult();
  player.go("homeButton", 0).throughLoading().look("home-again");
}

// Wins the last part. The stage continues where it was left.
void winLastPart(TourDriver& player) {
  player.go("Battles/World", 1).go("Stages/Stage1", 1);
  player.go("BattleButton", 0).untilLoading().awaitResult().look("stage-completed");
  player.go("exitButton", 0).throughLoading(1).go("Tabs/Next", 1).look("next-stage");
}

void leaveBattle(TourDriver& player) {
  player.go("BattleButton", 0).untilLoading().awaitFight(2);
  player.go("BattleMenu/Right/Setup", 0.5f).go("StopButton").look("pause");
  player.go("EndButton", 0.5f).look("leave");
  player.go("Buttons/YesButton", 0).throughLoading(1);
}

void runOutOfTime(TourDriver& player) {
  player.go("BattleButton", 0).untilLoading().awaitFight(2);
  battle::hub()->gameTimeManager->SetTimeLimit(0.1f);
  player.wait(0.3f).until(isLineSpoken).look("time-over");
  player.awaitResult(3).look("defeat");
  player.go("homeButton", 0).throughLoading();
}

void play(TourDriver& player) {
  player.arrive();
  player.go("Battles/World", 1).look("map").go("Stages/Stage1", 1).look("stage");
  changeLineup(player);
  winTwoParts(player);
  winLastPart(player);
  leaveBattle(player);
  runOutOfTime(player);
}

const TourScript road(TourScript::World, "world", play);

}  // namespace

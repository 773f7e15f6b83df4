// Battles of later stages. Most are started without the map, and without telling the server.
#include "app/game_master.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/units/stage_unit_controller.h"
#include "engine/scene/world.h"
#include "modes/start_requests.h"
#include "tour/tour_script.h"
#include "tutorial/talk_event.h"

using namespace battle;

namespace {

bool isBossAnnounced() { return hub()->bossAppearUI && hub()->bossAppearUI->active(); }
bool isThirdWave() { return play()->wave() >= 2; }
bool isNextSection() { return play()->wave() == 1 && !play()->isScroll; }

bool isOnTheVine() {
  const GameObject dangler = engine::findObject("amazonh(Clone)");
  return dangler && dangler->position().y < 3.6f;
}

TourDriver& load(TourDriver& player, int stage, int part) {
  StageStart yes;
  yes.stage_id = stage;
  yes.stage_now = part;
  GameMaster::Instance()->Started(yes);
  return player.untilLoading();
}

TourDriver& enter(TourDriver& player, int stage, int part) { return load(player, stage, part).awaitFight(); }

void fightBosses(TourDriver& player) {
  player.arrive();
  enter(player, 5, 4).until(isBossAnnounced, 1).look("boss").wait(9).look("boss-fight");
  enter(player, 6, 1).until(isThirdWave, 4).look("waves");
  enter(player, 14, 1).until(isOnTheVine).look("vine");
}

bool isSpoken() {
  const engine::Ref<TalkEvent> box = engine::findFirst<TalkEvent>();
  return box && !box->isTyping();
}

bool isHelperStriking() { return hub()->chainAttackManager->isPlayingChainAttack; }

bool isFriendHere() {
  const GameObject refill = hub()->unitController->findUnit(9505);
  return refill && refill->active() && StageAIHandler::of(refill)->isStart();
}

// Visits battles with special units: a helper and a friend who fight for the player, enemies out of reach, behind bars
// or visible before their section, and characters that appear only in the story.
void meetOthers(TourDriver& player) {
  player.arrive(prepared::stagesCompleted(2));
  player.go("Battles/World", 1).go("Stages/Stage3", 1).look("helper-on-map");
  player.go("BattleButton", 0).untilLoading().until(isSpoken).look("helper-told").awaitFight(3).look("helper");
  enter(player, 3, 3).until(isNextSection).until(isSpoken).look("helper-speaks");
  player.until(isHelperStriking, 2).look("helper-strikes");
  enter(player, 6, 1).until(isFriendHere, 1).look("friend").wait(2).look("friend-told");
  enter(player, 4, 1).wait(5).look("gunboat").until(isNextSection, 1).look("gunboat-left");
  enter(player, 9, 1).wait(5).look("thundercloud").until([] { return play()->isScroll; }, 2.2f).look("seen-early");
  enter(player, 10, 1).wait(4).look("black-bars").wait(8).look("bars-down");
  enter(player, 7, 1).wait(4).look("parrot");
  load(player, 13, 1).until(isSpoken).look("smoke").wait(5).look("embers").until(isNextSection, 4).look("fire");
  load(player, 14, 1).until(isSpoken).look("spark").until([] { return play()->isScroll; }, 1.5f).look("light");
}

const TourScript road(TourScript::Battle, "bosses", fightBosses);
const TourScript others(TourScript::Battle, "battlefields", meetOthers);

}  // namespace

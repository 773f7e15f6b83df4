// Defence: a run with its cards, given up after five rounds; one from round six, lost against the boss; and one in the
// power-saving mode.
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "engine/ui/press.h"
#include "modes/war_island/defence/defence_buff_card_select.h"
#include "modes/war_island/defence/defence_manager.h"
#include "tour/tour_script.h"

namespace {

DefenceManager& run() { return *DefenceManager::Instance(); }

bool areCardsDealt() {
  return run().warDefenceBuffSelect && run().warDefenceBuffSelect->isShow && run().isMonsterLoadingComplete;
}

void take(TourDriver& player, const std::string& card) { player.until(areCardsDealt, 1).go(card, 2); }

void fall(TourDriver& player) {
  for (const GameObject& hero : battle::heroes()->heros)
    StageAnimationHandler::sendCommandDoDamageEvent(
        hero, {.attacker = hero, .damage = hero->get<StageUnitStatus>()->GetBaseHP() * 2});
  player.untilShown("exitButton", 6).look("defeat").go("toGuideButton").look("advice");
  player.go("ToUnitButton").look("back-to-the-rounds");
}

void play(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::heroesAt(45, 30));
  player.go("WarIsland/Button").go("ToDefence").look("page");
  player.go("BattleButton", 2.2f).go("YesButton", 0).untilLoading(0.6f).look("loading");
  player.awaitFight(2.5f).look("opening");
  player.until([] { return !run().isRoundTimePause; }, 1).look("portals").wait(3).look("first-wave");
  player.until([] { return run().isRoundSetting; }, 1.5f).look("cards-explained");
  player.until(areCardsDealt, 1.2f).look("cards").go("Card4/Take", 2);
  for (int round = 2; round < 5; ++round) take(player, "Card4/Take");
  player.wait(4).look("supply-box").until(areCardsDealt, 1.2f).look("five-points");
  player.go("AbortButton").look("giving-up").go("YesButton").untilShown("exitButton", 6).look("result");

  player.go("exitButton", 0).throughLoading().go("ToDefence").look("page-after");
  player.go("Weather").look("weather").back().go("DropItemButton").look("drops").back();
  player.go("RankingInfoButton", 1.5f).look("ranking").back();
  player.go("BattleButton", 2.2f).go("YesButton", 0).untilLoading().awaitFight();
  player.expect(run().round == 6, "the next run begins with round six");
  for (int round = 6; round < 9; ++round) take(player, "Card4/Take");
  take(player, "Card1/Take");
  player.until([] { return battle::play()->isPlayingBossDirection; }, 1.2f).look("boss").wait(6).look("boss-fight");
  fall(player);
}

void travelInTheDark(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::heroesAt(25, 10));
  player.go("WarIsland/Button").go("ToDefence").go("BattleButton", 2.2f).go("YesButton", 0).untilLoading();
  player.awaitFight(1).go("BattleMenu/Left/Battery").until(areCardsDealt, 1).look("cards-are-dealt");
  player.expect(!engine::press("AbortButton").empty(), "nobody can stop the run by a touch");
  player.until([] { return run().round == 3; }, 1).look("third-round");
}

const TourScript road(TourScript::WarIsland, "defence", play),
    darkRoad(TourScript::WarIsland, "dark-defence", travelInTheDark);

}  // namespace

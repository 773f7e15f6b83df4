// Raid with crystals, to which the heroes are sent. They carry legendary items.
#include "battle/flow/current_battle.h"
#include "battle/interaction/interaction_manager.h"
#include "rules/raid_bosses.h"
#include "tour/tour_script.h"

namespace {

using battle::hub;

constexpr int legendary = 200;  // item id = this + hero id

void legendaryItems(PlayerState& account) {
  for (HeroInfo& hero : account.hero_info) hero.i = legendary + hero.id;
}

void facingRubout(PlayerState& account) { account.record_info.SummonID = raidBoss::rubout; }

bool hasFallen(int slot) { return hub()->interactionManager->GetInteractionHandler(slot)->IsDie(); }

TourDriver& send(TourDriver& player, int slot, const std::vector<int>& heroes) {
  player.go("Minimap/Crystal" + std::to_string(slot), 0.1f);
  for (const int hero : heroes) player.go("BattleSlot" + std::to_string(hero), 0.1f);
  return player;
}

void breakCrystals(TourDriver& player) {
  player.go("InteractionButton");
  send(player, 0, {0, 1, 2});
  send(player, 3, {3, 4}).wait(0.3f).look("sent");
  player.until([] { return hasFallen(0) || hasFallen(3); }, 0.3f).look("first-broken");
  player.until([] { return hasFallen(0) && hasFallen(3); }, 1).go("InteractionButton");
  send(player, 1, {0, 1, 2});
  send(player, 2, {3, 4}).look("two-left").go("CloseCrystals");
  player.until([] { return hasFallen(1) && hasFallen(2); }, 1).look("all-broken");
}

void play(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(15, 5) + legendaryItems +
                prepared::lineup({1, 10, 6, 8, 13}));
  player.go("Menu/Heroes", 2.5f).look("legendary-item").back();
  player.go("WarIsland/Button").go("ToSummon").prepareAccount(player.nickname(), facingRubout);
  player.go("SummonButton", 1.5f);
  player.go("BattleButton", 0).untilLoading().awaitFight(1).look("crystals");
  breakCrystals(player);
}

const TourScript road(TourScript::WarIsland, "crystals", play);

}  // namespace

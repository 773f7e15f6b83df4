// Inventories: browsing, locking, splitting and combining. Then a hero gets a mod and an item, and fights.
#include "battle/buffs/stage_buff_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "data/tables/item_script.h"
#include "engine/scene/world.h"
#include "heroes/hero/hero_book_view.h"
#include "tour/tour_script.h"

using namespace engine;

namespace {

void browse(TourDriver& player) {
  player.go("Menu/Mods").go("DivisionButtonForNew").look("nothing-new");
  player.go("DivisionButton1").go("Tile 3").go("Tile 3").go("Tile 0").look("mods").back();
  player.go("Menu/Items").go("DivisionButton9").go("Tile 0").look("items");
  player.go("HeroButton").look("who-carries-it");
}

// Sprays are only looked at, while mods and items are really split. The gauge has to be held down
// for a while: letting go too early would split nothing.
void split(TourDriver& player) {
  player.go("ToChipsButton").go("SpraySplit").look("sprays-to-split");
  player.go("ModSplit").go("AllNormal").go("Source 0/Plus").hold("GaugeBack", 0.6f).look("basket");
  // The gauge is still held during this wait, so it is pressed for at least 0.6 + 0.7 = 1.3
  // seconds, about as long as the 1.2 seconds used for the items below. The pause in between makes
  // room for the picture of the basket.
  player.wait(0.7f).look("split").letGo(1.5f);
  player.go("ItemSplit").go("Source 0/Plus").hold("GaugeBack", 1.2f).letGo(1.5f).look("item-split");
}

// Each result covers the screen until ResultOK is pressed, so it has to be closed before the next
// tab. The last line leaves the combination, as equip() starts from the menu.
void combine(TourDriver& player) {
  player.go("ModCombination").go("Source 0/All").go("Source 1/Plus").hold("GaugeBack", 1.2f).letGo(2.5f);
  player.look("new-mod").go("ResultOK");
  player.go("ItemCombination").go("Source 0/All").go("Source 1/Plus").look("four-items");
  player.hold("GaugeBack", 1.2f).letGo(2.5f).look("new-item").go("ResultOK");
  player.go("HeroCombination");
  // Takes one hero from each of four rows, where mods and items use All for the first row and Plus
  // for the second.
  for (const std::string row : {"0", "1", "2", "3"}) player.go("Source " + row + "/Plus", 0.3f);
  player.look("four-heroes").hold("GaugeBack", 1.2f).letGo(2.5f).look("new-hero");
  player.go("ResultOK").go("CloseCombination").back();
}

// Fills the mod slots in two ways: first by accepting the advice for a wish, then by hand from the
// inventory. The item comes last, and fight and final check in play() depend on it.
void equip(TourDriver& player) {
  player.go("Menu/Heroes", 2.5f).go("Content/maren").go("ModSlot1");
  player.go("modRecommendButton").look("which-effect").go("Wish2").look("advice");
  player.go("Accept").look("question").go("YesButton");
  player.go("DivisionButton1").go("Slots/Slot1").go("Tile 0").look("mod-for-a-slot").back();
  player.go("ItemSlot").go("Tile 0").look("item-for-a-hero").go("EquipButton").go("YesButton", 2).look("equipped");
  // Choosing gear leads away from the hero screen and back. Comparing with HeroData::GET(1) shows
  // that the page was refreshed for Maren and not for another hero. It needs an open HeroBookView,
  // since the result of findFirst() is used directly.
  player.expect(findFirst<HeroBookView>()->LastUpdateHeroData == HeroData::GET(1), "the screen is back at Maren");
}

// Tells whether a unit is Maren with the item and at least one passive buff from a mod. It is
// tried on all units in the battle, and those without hero data are ruled out first, before ID()
// is called on them.
bool fightsWithHerNewGear(const Ref<StageAnimationHandler>& unit) {
  if (!unit->herodata || unit->herodata->ID() != 1) return false;
  const auto isOfHerMod = [](const BuffPtr& buff) { return buff->AddType == IBuff::BUFF_ADD_TYPE::MOD; };
  // 201 has to be the item that equip() takes from Tile 0. If the stock or the order of the tiles
  // changes, this number has to change with it.
  return unit->herodata->Item->ID == 201 && std::ranges::any_of(unit->buffHandler->getPassiveBuffs(), isOfHerMod);
}

void play(TourDriver& player) {
  // No line-up is prepared here, unlike on the heroes road. The last check needs Maren to be in
  // the line-up that the account has anyway.
  player.arrive(prepared::rich() + prepared::heroes({13, 14, 15, 16}) + prepared::heroesAt(22, 24) +
                prepared::stocked(3));
  browse(player);
  split(player);
  combine(player);
  equip(player);
  player.back().go("Battles/World", 1).go("Stages/Stage1", 1).go("LineupButton", 2.5f);
  player.go("BattleStartButton", 0).untilLoading().awaitFight(2).look("battle");
  // The units are searched while the battle is still running. That is why this comes after
  // awaitFight() and doesn't wait for the result.
  player.expect(std::ranges::any_of(findAll<StageAnimationHandler>(), fightsWithHerNewGear), "Maren uses both");
}

const TourScript road(TourScript::Heroes, "inventory", play);

}  // namespace

// Chain attacks by high-level heroes: the whole cut-scene, the short form, and one while the options are open. Also the
// power-saving mode.
#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/setting_panel.h"
#include "core/base/setting_manager.h"
#include "engine/scene/clock.h"
#include "engine/ui/press.h"
#include "rewards/result/result_ui_manager.h"
#include "tour/tour_script.h"

namespace {

Preparation veterans(int stages) {
  return prepared::allHeroes() + prepared::heroesAt(35, 30) + prepared::lineup({1, 4, 9, 2, 5}) +
         prepared::stagesCompleted(stages);
}

// Repeats the battle until the condition is true, because some battles end without a knockdown.
void fightUntil(const TourDriver::Condition& hasCome, TourDriver& player, const std::function<void()>& begin = [] {}) {
  const auto isOver = [] { return bool(battle::hub()->ResultUIManager->resultUiData); };
  for (;; player.wait(4).go("startButton", 0)) {
    player.untilLoading().awaitFight();
    begin();
    player.until([&] { return hasCome() || isOver(); });
    if (hasCome()) return;
  }
}

void chainAttack(TourDriver& player) {
  player.arrive(veterans(5));
  SettingManager::Instance()->settingData.battleSettings.at(SettingPanel::CHAIN_AUTO_USE) = false;
  player.go("Battles/World", 1).go("Stages/Stage5", 1).go("LineupButton", 1);
  player.go("ChainAttack").look("chooser").go("ChainAttack");
  player.go("BattleStartButton", 0);
  fightUntil([] { return bool(engine::findShown("chainButton")); }, player);
  player.wait(0.4f).look("button").go("chainButton", 1.3f).look("chains");
  player.wait(1.3f).look("first").wait(2).look("first-blow").wait(3.5f).look("second-blow");
  player.wait(3.5f).look("last-blow").wait(2.2f).look("cards");
  player.until([] { return engine::gameClock().timeScale == 1; }, 0.6f).look("back-on-the-field");
  player.awaitResult();
}

void shortForm(TourDriver& player) {
  player.arrive(veterans(5));
  SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  settings.battleSettings.at(SettingPanel::CHAIN_AUTO_USE) = true;
  settings.chainSkill = 0;
  player.go("Battles/World", 1).go("Stages/Stage5", 1);
  for (int more = 0; more < 5; ++more) player.go("BattlePlusButton");  // some end without a knockdown
  player.go("BattleButton", 0).goWhenPossible("YesButton", 0);
  const auto isChaining = [] {
    return GameMaster::Instance()->isLoadingComplete && battle::hub()->gameTimeManager->GetChainTimeScaleOn();
  };
  player.untilLoading().awaitFight().until(isChaining, 0.5f).look("zoom").wait(1.9f).look("cards");
  player.untilLoading().awaitFight().until(isChaining, 0.9f).look("in-a-later-battle");
}

void underOpenOptions(TourDriver& player) {
  player.arrive(veterans(5));
  SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  settings.battleSettings.at(SettingPanel::CHAIN_AUTO_USE) = true;
  settings.chainSkill = 1;
  player.go("Battles/World", 1).go("Stages/Stage5", 1).go("BattleButton", 0);
  const auto openOptions = [&] { player.go("BattleMenu/Right/Setup").look("options"); };
  fightUntil([] { return battle::hub()->gameTimeManager->GetChainTimeScaleOn(); }, player, openOptions);
  player.wait(2).look("cut-scene");
  player.until([] { return engine::gameClock().timeScale == 1; }, 0.8f).look("options-again");
}

void savePower(TourDriver& player) {
  player.arrive(veterans(1));
  player.go("Battles/World", 1).go("Stages/Stage1", 1).go("BattlePlusButton").go("BattlePlusButton");
  player.go("BattleButton", 0).goWhenPossible("YesButton", 0).untilLoading().awaitFight(1);
  player.go("BattleMenu/Left/Battery").look("first-battle");
  player.until([] { return BatterySavingManager::Instance()->GetResultData().size() == 3; }, 4).look("three-results");
  player.drag("BatterySavingModePopup(Clone)/Icon", {200, 0}, 1).look("awake");
  player.expect(!BatterySavingManager::Instance()->IsSavingMode(), "the mode has ended");
}

const TourScript chainRoad(TourScript::Battle, "chain", chainAttack),
    shortRoad(TourScript::Battle, "short-chain", shortForm),
    optionsRoad(TourScript::Battle, "chain-and-options", underOpenOptions),
    savingRoad(TourScript::Battle, "power-saving", savePower);

}  // namespace

// How the player leaves the result screen: back, home, into the next battle, or automatically into the next one of a
// run.
#include <utility>

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_manager.h"
#include "core/base/engine_extensions.h"
#include "core/tables/lang.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "lobby/top_panel.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "rewards/advisor/result_ui_auto_equip.h"
#include "rewards/advisor/result_ui_lulu_advice.h"
#include "rewards/result/result_rules.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

constexpr int countdown = 3;           // seconds
constexpr float shortcutDelay = 0.5f;  // seconds

GameMaster& master() { return *GameMaster::Instance(); }
BattleManager& menu() { return *battle::hub()->battleManager; }
bool tutorialLeads() { return TutorialManager::Instance()->isPlayTutorial(); }

// Whether any battle is left today; if not, informs the player.
bool checkBattlesLeft() { return HeroLineupController::checkBattlesLeft(master().GetLineupKind()); }

// Returns false for the second press of a double tap. During a tutorial every press counts: the tutorial allows only
// one, and would hang if that were ignored.
bool takeClick() {
  if (!master().IsClickAble() && !tutorialLeads()) return false;
  master().LastClickTime = gameClock().realTime;
  return true;
}

// An unusable button also loses the highlight of the recommended next step.
void setUsable(Button& button, bool usable) {
  button.setInteractable(usable);
  button.setStyle(usable ? "next" : "button");
}

}  // namespace

// The back key ends power saving, or else closes an open message box, or else leaves. During a tutorial GameMaster
// handles it.
void ResultUIManager::onFrame() {
  followTutorial();
  if (!EngineUtil::isBackKey() || tutorialLeads()) return;
  const Ref<BatterySavingManager> saving = BatterySavingManager::Instance();
  if (saving->IsSavingMode()) return saving->SetMode(false);
  if (!PopupManager::Instance()->ClosePopup()) Exit();
}

void ResultUIManager::Exit() {
  if (takeClick()) start(leave(nextFrame(), [] { menu().ClickExitButton(); }));
}

void ResultUIManager::ReturnMain() {
  if (takeClick()) start(leave(nextFrame(), [] { master().SceneToUIFlow(); }));
}

void ResultUIManager::showWayOn(const result_rules::Header& header) {
  startButton->object().getInChildren<Text>()->setText(Lang::MSG(header.startLabel));
  setUsable(*startButton, header.canStart);
}

// Updates the start button: meanwhile another member may conquer the stage, or the player may get an action point. A
// defeat is taken back if the party has conquered the stage in this battle or before, or has won the conquest.
void ResultUIManager::followConquest() {
  if (!resultUiData || resultUiData->kind != GameMaster::CONQUEST) return;
  showWayOn(result_rules::headerOf(*resultUiData));
  const ConquestGameManager& game = *ConquestGameManager::Instance();
  const bool isWin = game.gain && game.gain->won;
  if (isWin || (game.gain && game.gain->isVoid) || game.hasKingFallen()) takeBackDefeat(isWin);
}

void ResultUIManager::Retry() {
  if (lastRecord()->kind == GameMaster::CONQUEST) return fightAgain(false);
  TopPanel::withCurrentDay(whileAlive([this] { fightAgain(false); }));
}

void ResultUIManager::OnClickOccupyBattle() {
  TopPanel::withCurrentDay(whileAlive([this] { fightAgain(true); }));
}

void ResultUIManager::fightAgain(bool isWholeRun) {
  if (!checkBattlesLeft() || !takeClick()) return;
  if (isWholeRun)
    master().SetLastRetry();
  else if (occupyButton->object().active())
    master().DecRetry();  // clears the repeats of a run that was requested and then declined
  start(leave(nextFrame(), [] { menu().ClickRetryButton(); }));
}

void ResultUIManager::OnClickGoHeroView() {
  const auto heroes = GetHeroDataList();
  const std::string page = result_rules::heroPage(*lastRecord(), heroes.empty() ? 0 : heroes.front()->ID());
  IgnoreClicks::ON(*this, shortcutDelay);  // so that no battle can be requested meanwhile
  start(leave(seconds(shortcutDelay), [page] { master().SceneToUIFlow(View::hero, page); }));
}

void ResultUIManager::OnClickGoBookView() {
  const std::string page = result_rules::bookPage(*lastRecord());
  IgnoreClicks::ON(*this, shortcutDelay);
  start(leave(seconds(shortcutDelay), [page] { master().SceneToUIFlow(View::book, page); }));
}

void ResultUIManager::goToLobby(View view, const std::string& initData) {
  start(leave(nextFrame(), [view, initData] { master().SceneToUIFlow(view, initData); }));
}

// The screen stays visible while the next scene loads, so only the first press counts.
Sequence ResultUIManager::leave(Wait delay, std::function<void()> way) {
  endCountdown();
  co_await delay;
  if (master().isLoadingComplete) way();
}

// ---- Runs of battles

// The countdown starts while the screen opens, so that the caller can stop it at once, as after a defence that was left
// by the menu.
void ResultUIManager::SetOccupyBattleButton() {
  if (!TutorialManager::Instance()->IsEventTutorial() && master().CheckRetry()) {
    coAutoRetry = start(AutoRetry());
    return;
  }
  const int battles = master().lastRetryCountToday(master().GetLineupKind()) + 1;
  if (battles == 1) return;
  occupyButton->object().getInChildren<Text>()->setText(format("{0} +{1}", Lang::MSG("OccupyBattle"), battles));
  occupyButton->object().setActive(true);
  batteryModButton->clicked.add([] { menu().ClickBatterySavingButton(); });
  batteryModButton->object().setActive(true);
}

Sequence ResultUIManager::AutoRetry() {
  setUsable(*startButton, false);
  co_await gradeupDirection;
  for (int left = countdown; left > 0; --left) {
    autoRetryText->setText(format(Lang::MSG("AUTO_RETRY_DESC"), left, master().GetRetryCount() + 1));
    co_await seconds(1);
  }
  autoRetryText->setText("");
  if (!UserData::Instance()->ValidStandardTime()) TopPanel::fetchDay();
  co_await until([] { return UserData::Instance()->ValidStandardTime(); });
  if (master().isLoadingComplete && takeClick()) menu().PlayAutoRetry();
}

void ResultUIManager::StopAutoRetry() {
  endCountdown();
  setUsable(*startButton, true);
}

void ResultUIManager::endCountdown() {
  isAutoRetryPaused = false;
  coAutoRetry.stop();
  autoRetryText->setText("");
}

void ResultUIManager::pauseAutoRetry() {
  const bool isCounting = isAutoRetryPaused || coAutoRetry.running();
  endCountdown();
  isAutoRetryPaused = isCounting;
}

void ResultUIManager::resumeAutoRetry() {
  if (std::exchange(isAutoRetryPaused, false)) coAutoRetry = start(AutoRetry());
}

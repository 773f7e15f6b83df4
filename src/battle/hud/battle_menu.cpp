#include "battle/hud/battle_menu.h"

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/setting_panel.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "community/chat/chatting_popup_manager.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(BattleMenu)

namespace {

constexpr float pauseDelay = 0.4f;  // seconds of game time

GameTimeManager& battleClock() { return *battle::hub()->gameTimeManager; }

}  // namespace

void BattleMenu::Init() {
  TimeStopPanel->setParent(findObject("MenuCanvas"));  // to be drawn above the text box of a story
  battle::mapSetting()->settingPanel = TimeStopPanel->get<SettingPanel>();
  if (isCameraFix != GameMaster::Instance()->isBattleCameraFix) SetCameraButtonImage();
  InteractionButton->object().setActive(false);
  ChattingPopupManager::Instance()->SetAlramPanel(ChattingAlramPanel);
}

void BattleMenu::SetCameraButtonImage() {
  isCameraFix = !isCameraFix;
  CameraButton->setSprite(isCameraFix ? camera_02 : camera_01);
}

void BattleMenu::ClickChattingButton() { ChattingPopupManager::Instance()->OnChattingPanel(); }

void BattleMenu::ClickSetupButton() { TimeStopPanel->setActive(true); }

void BattleMenu::ClickInteractionButton() { battle::hub()->interactionManager->toggleInteractionUI(); }

void BattleMenu::ClickPauseButton() {
  if (battle::isOver() || battleClock().GetTimeScale() <= 0)
    return battleClock().SetTimeType(GameTimeManager::PAUSE, false);
  IsLockPauseButton = true;
  after(pauseDelay, &BattleMenu::timeStop);
}

// Pauses the battle. Drops the pause if the battle is over or a scene is loading, because both wait for normal speed.
// During a chain attack the pause is delayed, because the cut-scene hides the button to resume.
void BattleMenu::timeStop() {
  if (battleClock().GetTimeScale() <= GameTimeManager::CHAIN_VALUE)
    return void(after(pauseDelay, &BattleMenu::timeStop));
  IsLockPauseButton = false;
  if (battle::isOver() || !GameMaster::Instance()->isLoadingComplete) return;
  battleClock().SetTimeType(GameTimeManager::PAUSE, true);
  // The player needs the panel to resume the battle, but power saving may have closed it since the press.
  if (!BatterySavingManager::Instance()->IsSavingMode()) TimeStopPanel->setActive(true);
}

void BattleMenu::ClickBatterySavingButton() {
  if (TutorialManager::Instance()->isPause) return;
  const Ref<BatterySavingManager> battery = BatterySavingManager::Instance();
  battery->SetMode(!battery->IsSavingMode());
}

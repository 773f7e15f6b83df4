#include "battle/hud/battle_manager.h"

#include "core/lang.h"
#include "core/popup_message.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"

REGISTER(BattleManager)

void BattleManager::Load(std::unique_ptr<BattleLoader::Loader> loader) {
  battleLoader = std::move(loader);
  battleLoader->CreateFactoryManager(object());
}

void BattleManager::ClickSetupButton() { TimeStopPanel->setActive(true); }

void BattleManager::ClickQuestionExitButton() {
  if (exitMessage) return;
  exitMessage = PopupMessage::QUESTION({}, "", Lang::MSG("BATTLE_PVE_END_QUESTION"), "", true,
                                       [this] { battleLoader->ExitEvent(); });
}

void BattleManager::ClickPauseButton() { engine::setTimeScale(engine::gameClock().timeScale > 0 ? 0 : 1); }

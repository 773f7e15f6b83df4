#include "battle/hud/battle_manager.h"

#include "core/lang.h"
#include "core/popup_message.h"

REGISTER(BattleManager)

void BattleManager::Load(std::unique_ptr<BattleLoader::Loader> loader) {
  battleLoader = std::move(loader);
  battleLoader->CreateFactoryManager(object());
}

void BattleManager::ClickQuestionExitButton() {
  if (exitMessage) return;
  exitMessage = PopupMessage::QUESTION({}, "", Lang::MSG("BATTLE_PVE_END_QUESTION"), "", true,
                                       [this] { battleLoader->ExitEvent(); });
}

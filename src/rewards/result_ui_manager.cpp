#include "rewards/result_ui_manager.h"

#include "battle/setup/loading/factory_manager.h"
#include "core/game_master.h"
#include "core/lang.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"
#include "rewards/result_ui_data.h"

REGISTER(ResultUIManager)

void ResultUIManager::ResultOn(const std::shared_ptr<ResultUIData>& record, int) {
  resultUiData = record;
  const StageResourceManager& hub = *FactoryManager::Instance()->ResourceManager;
  hub.StageUI->setActive(false);
  hub.BattleUI->setActive(false);
  object().setActive(true);
  resultTitle->setText(Lang::MSG(record->isWin ? "BATTLE_RESULT_WIN" : "BATTLE_RESULT_DEFEAT"));
  stageName->setText(record->title);
}

void ResultUIManager::ReturnMain() { GameMaster::Instance()->SceneToUIFlow(); }

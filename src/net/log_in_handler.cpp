#include "net/log_in_handler.h"

#include "core/game_master.h"
#include "core/ui_data_manager.h"

REGISTER(LogInHandler)

void LogInHandler::OnClickVisit() {
  UIDataManager::Instance()->Init();
  GameMaster::Instance()->SceneToUIFlow();
}

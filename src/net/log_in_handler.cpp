#include "net/log_in_handler.h"

#include "core/game_master.h"
#include "core/game_start_manager.h"
#include "core/ui_data_manager.h"
#include "engine/scene/world.h"
#include "net/req_key.h"

using namespace engine;

REGISTER(LogInHandler)

void LogInHandler::OnClickVisit() {
  ReqKey::Request(findFirst<GameStartManager>()->patchVersion.asset_version, [](const ReqKey& reply) {
    if (!reply.IsSucceed()) return;
    UIDataManager::Instance()->Init();
    GameMaster::Instance()->SceneToUIFlow();
  });
}

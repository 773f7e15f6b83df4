#include "rewards/result/result_deafeat.h"

#include "core/game_master.h"

REGISTER(ResultDeafeat)

void ResultDeafeat::Quit() { GameMaster::Instance()->SceneToStageView(); }

void ResultDeafeat::Retry() { GameMaster::Instance()->SceneToWorld(false); }

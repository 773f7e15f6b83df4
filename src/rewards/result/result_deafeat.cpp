#include "rewards/result/result_deafeat.h"

#include "app/game_master.h"

REGISTER(ResultDeafeat)

void ResultDeafeat::Quit() { GameMaster::Instance()->SceneToStageView(); }

void ResultDeafeat::Retry() { GameMaster::Instance()->SceneToWorld(false); }

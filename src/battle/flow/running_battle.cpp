#include "battle/flow/running_battle.h"

#include "app/game_master.h"
#include "battle/loading/arena.h"

bool running::isDefence() { return loadedArena() == GameMaster::WARISLAND_DEFENCE; }

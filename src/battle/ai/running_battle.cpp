#include "battle/ai/running_battle.h"

#include "battle/setup/loading/arena.h"
#include "app/game_master.h"

bool running::isDefence() { return loadedArena() == GameMaster::WARISLAND_DEFENCE; }

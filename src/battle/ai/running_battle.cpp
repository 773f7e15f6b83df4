#include "battle/ai/running_battle.h"

#include "app/game_master.h"
#include "battle/setup/loading/arena.h"

bool running::isDefence() { return loadedArena() == GameMaster::WARISLAND_DEFENCE; }

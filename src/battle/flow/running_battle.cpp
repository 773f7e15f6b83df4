#include "battle/flow/running_battle.h"

#include "battle/loading/battle_mode.h"

bool running::isDefence() { return battleMode().isDefence; }

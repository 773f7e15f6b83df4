#include "battle/flow/running_battle.h"

#include "battle/flow/stage_play_controller.h"
#include "battle/loading/battle_mode.h"

bool running::isDefence() { return battleMode().isDefence; }

bool running::isOver() { return play() && play()->activeAndEnabled() && play()->isOver; }

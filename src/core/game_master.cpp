#include "core/game_master.h"

REGISTER(GameMaster)

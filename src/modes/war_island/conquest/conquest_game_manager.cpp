#include "modes/war_island/conquest/conquest_game_manager.h"

REGISTER(ConquestGameManager)

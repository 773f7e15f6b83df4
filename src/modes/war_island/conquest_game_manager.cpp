#include "modes/war_island/conquest_game_manager.h"

REGISTER(ConquestGameManager)

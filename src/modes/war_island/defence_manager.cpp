/*
 * Registers the DefenceManager component with the engine, and does nothing else.
 */
#include "modes/war_island/defence_manager.h"

REGISTER(DefenceManager)

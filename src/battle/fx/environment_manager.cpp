/*
 * Registers the weather component, whose whole behaviour stands in its header.
 */
#include "battle/fx/environment_manager.h"

REGISTER(EnvironmentManager)

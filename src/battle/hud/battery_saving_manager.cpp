#include "battle/hud/battery_saving_manager.h"

REGISTER(BatterySavingManager)

#include "battle/setup/stage_play_controller.h"

REGISTER(StagePlayController)

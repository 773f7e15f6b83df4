#include "battle/buffs/stage_unit_status.h"

REGISTER(StageUnitStatus)

#include "battle/fx/mob_dialog.h"

REGISTER(MobDialog)

#include "battle/fx/fx_effect.h"

REGISTER(FxEffect)

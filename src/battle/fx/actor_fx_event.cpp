#include "battle/fx/actor_fx_event.h"

REGISTER(ActorFxEvent)

#include "battle/hud/chain_attack_manager.h"

REGISTER(ChainAttackManager)

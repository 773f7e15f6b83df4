#include "battle/hud/chain_attack_result_ui.h"

REGISTER(ChainAttackResultUI)

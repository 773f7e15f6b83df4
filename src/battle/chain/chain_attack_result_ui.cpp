#include "battle/chain/chain_attack_result_ui.h"

REGISTER(ChainAttackResultUI)

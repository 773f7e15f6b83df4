#include "battle/hud/chain_attack_controller.h"

#include "core/logger.h"

void ChainAttackController::SetAllChainAttackers() {
  Logger::Warning("HeroSetAllChainAttack: there is no server to ask yet");
}

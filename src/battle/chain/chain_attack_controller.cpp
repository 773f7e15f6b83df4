#include "battle/chain/chain_attack_controller.h"

#include "core/base/logger.h"

void ChainAttackController::SetAllChainAttackers() {
  Logger::Warning("HeroSetAllChainAttack: nobody chooses chain attackers yet");
}

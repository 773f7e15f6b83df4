#include "battle/chain/chain_attack_manager.h"

#include "battle/buffs/stage_unit_status.h"
#include "data/tables/stage_unit_script.h"

using namespace engine;

REGISTER(ChainAttackManager)

void ChainAttackManager::AddChainAttackTarget(bool isBlue, const Ref<StageUnitStatus>& targetStatus) {
  if (Unit::isChainAttackTarget(targetStatus->getUnit()->kind))
    (isBlue ? blueTargets : redTargets).push_back(targetStatus);
}

void ChainAttackManager::RemoveChainAttackTarget(bool isBlue, const Ref<StageUnitStatus>& targetStatus) {
  Targets& targets = isBlue ? blueTargets : redTargets;
  if (const auto first = std::ranges::find(targets, targetStatus); first != targets.end()) targets.erase(first);
}

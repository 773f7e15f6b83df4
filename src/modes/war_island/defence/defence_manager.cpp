#include "modes/war_island/defence/defence_manager.h"

#include "battle/ai/stage_unit_controller.h"
#include "engine/scene/world.h"
#include "modes/war_island/defence/defence_buff_script.h"

using namespace engine;

REGISTER(DefenceManager)

GameObject DefenceManager::getBuffTarget(const DefenceBuffScript& card) const {
  const Ref<StageUnitController> units = findFirst<StageUnitController>();
  return units && card.target == DefenceBuffScript::LAST_DEATH ? units->getBlueLastDie() : nullptr;
}

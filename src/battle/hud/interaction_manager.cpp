#include "battle/hud/interaction_manager.h"

#include "battle/buffs/stage_unit_status.h"
#include "battle/commands/command.h"
#include "battle/setup/flow/stage_play_controller.h"
#include "battle/setup/loading/factory_manager.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(InteractionManager)
REGISTER(InteractionHandler)

void InteractionManager::SetInteracionEffect() {
  for (const GameObject& each : objects)
    if (each) each->getOrAdd<InteractionHandler>();
}

void InteractionHandler::CheckDie(const GameObject& attacker, int damage) {
  const bool isOver = FactoryManager::Instance()->PlayController->isOver;
  if (!isOver) object().get<StageUnitStatus>()->updateCurrentHP(damage);
  Command::send(object(), Command::commandCheckDie, {isOver ? GameObject() : attacker});
}

#include "battle/buffs/surroundings.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/setup/flow/stage_play_controller.h"
#include "battle/setup/loading/factory_manager.h"

using namespace engine;

namespace surroundings {

Ref<StageResourceManager> hub() {
  const FactoryManager* const factory = FactoryManager::Instance();
  return factory ? factory->ResourceManager : nullptr;
}

Ref<StagePlayController> playController() {
  const FactoryManager* const factory = FactoryManager::Instance();
  return factory ? factory->PlayController : nullptr;
}

Found<GameObject> teamOf(const GameObject& unit) {
  Found<GameObject> team;
  if (hub() && hub()->targetmanager) hub()->targetmanager->getOurTeam(unit, team.list());
  return team;
}

Found<GameObject> enemiesOf(const GameObject& unit) {
  Found<GameObject> enemies;
  if (hub() && hub()->targetmanager) hub()->targetmanager->getEnemyTeam(unit, enemies.list());
  return enemies;
}

}  // namespace surroundings

#include "battle/buffs/sides.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/running_battle.h"

using namespace engine;

Found<Ref<SceneObject>> teamOf(const Ref<SceneObject>& unit) {
  Found<Ref<SceneObject>> team;
  if (running::targets()) running::targets()->getOurTeam(unit, team.list());
  return team;
}

Found<Ref<SceneObject>> enemiesOf(const Ref<SceneObject>& unit) {
  Found<Ref<SceneObject>> enemies;
  if (running::targets()) running::targets()->getEnemyTeam(unit, enemies.list());
  return enemies;
}

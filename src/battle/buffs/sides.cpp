#include "battle/buffs/sides.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/flow/running_battle.h"

using namespace engine;

Found<GameObject> teamOf(const GameObject& unit) {
  Found<GameObject> team;
  if (running::targets()) running::targets()->getOurTeam(unit, team.list());
  return team;
}

Found<GameObject> enemiesOf(const GameObject& unit) {
  Found<GameObject> enemies;
  if (running::targets()) running::targets()->getEnemyTeam(unit, enemies.list());
  return enemies;
}

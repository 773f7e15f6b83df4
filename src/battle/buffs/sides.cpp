#include "battle/buffs/sides.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/flow/running_battle.h"

using namespace engine;

Units teamOf(const GameObject& unit) {
  Units team;
  if (running::targets()) running::targets()->getOurTeam(unit, team);
  return team;
}

Units enemiesOf(const GameObject& unit) {
  Units enemies;
  if (running::targets()) running::targets()->getEnemyTeam(unit, enemies);
  return enemies;
}

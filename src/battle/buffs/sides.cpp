#include "battle/buffs/sides.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/flow/current_battle.h"

using namespace engine;

Units teamOf(const GameObject& unit) {
  Units team;
  if (battle::targets()) battle::targets()->getOurTeam(unit, team);
  return team;
}

Units enemiesOf(const GameObject& unit) {
  Units enemies;
  if (battle::targets()) battle::targets()->getEnemyTeam(unit, enemies);
  return enemies;
}

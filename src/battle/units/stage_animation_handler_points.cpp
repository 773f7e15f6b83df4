// Battle points: every normal attack charges the fixed and the selected skill by one.
#include <algorithm>
#include <utility>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/hud/battle_actor.h"
#include "battle/loading/stage_resource_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "engine/physics/queries.h"

using namespace engine;

namespace {

constexpr int leastMaximum = 2;  // no skill follows every single attack
constexpr int fixedIndex = 3, selectedIndex = 4;

}  // namespace

void StageAnimationHandler::ChangeMaxBattlePoint() {
  const int bonus = buffHandler ? truncated(buffHandler->getBuffValue(Unit::BUFF_KIND::BUFF_COUNT)) : 0;
  if (herodata) {
    maxBattlePoint3 = std::max(leastMaximum, bonus + herodata->GetFixedSkill().BattlePoint);
    maxBattlePoint4 = std::max(leastMaximum, bonus + herodata->GetSelectedSkill().BattlePoint);
  }
  if (battleActor) battleActor->ChangeMaxBattlePoint(maxBattlePoint3, maxBattlePoint4);
  SetBattlePoint();
}

void StageAnimationHandler::SetBattlePoint() {
  if (battleActor) battleActor->ChangeBattlePoint(battlePoint3, battlePoint4);
}

void StageAnimationHandler::addBattlePoint() {
  ++battlePoint3;
  ++battlePoint4;
  SetBattlePoint();
}

void StageAnimationHandler::addBattlePoint(int index, int value) {
  if (index == fixedIndex) battlePoint3 = std::clamp(battlePoint3 + value, 0, maxBattlePoint3);
  if (index == selectedIndex) battlePoint4 = std::clamp(battlePoint4 + value, 0, maxBattlePoint4);
  SetBattlePoint();
}

void StageAnimationHandler::SetBattlePointMax(int index) {
  if (index == fixedIndex) battlePoint3 = maxBattlePoint3;
  if (index == selectedIndex) battlePoint4 = maxBattlePoint4;
  SetBattlePoint();
}

void StageAnimationHandler::initBattlePoint(bool isFix) {
  (isFix ? battlePoint3 : battlePoint4) = 0;
  SetBattlePoint();
}

void StageAnimationHandler::playCountMax() {
  if (!IsFixSkillState()) battlePoint3 = maxBattlePoint3;
  if (!IsSelectSkillState()) battlePoint4 = maxBattlePoint4;
  SetBattlePoint();
}

void StageAnimationHandler::playCountReset() {
  battlePoint3 = battlePoint4 = 0;
  SetBattlePoint();
}

void StageAnimationHandler::playGetCountFirstEnemy() {
  getCountEnemySkill3 = getCountEnemySkill4 = true;
  playCountMax();
}

void StageAnimationHandler::removeGetCountFirstEnemy(bool isFix) {
  if (std::exchange(isFix ? getCountEnemySkill3 : getCountEnemySkill4, false)) initBattlePoint(isFix);
}

void StageAnimationHandler::removeGetCountFirstEnemy() {
  removeGetCountFirstEnemy(true);
  removeGetCountFirstEnemy(false);
}

void StageAnimationHandler::CheckBuffGetCountEnemy() {
  if (!resourcemanager) return;
  Found<Actor> enemies;
  resourcemanager->targetmanager->getEnemyTeam(object(), enemies.list());
  for (const Actor& enemy : enemies)
    if (const StageAIHandler* ai = StageAIHandler::of(enemy); ai && ai->buffHandler)
      ai->buffHandler->CheckGetCountEnemy();
}

// Battle points: every normal attack charges the fixed and the selected skill by one.
#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/hud/battle_actor.h"
#include "battle/loading/stage_resource_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"

using namespace engine;

void StageAnimationHandler::ChangeMaxBattlePoint() {
  const int bonus = buffHandler ? truncated(buffHandler->getBuffValue(Unit::BUFF_KIND::BUFF_COUNT)) : 0;
  if (herodata) {
    fixPoints.setMax(bonus + herodata->GetFixedSkill().BattlePoint);
    selectPoints.setMax(bonus + herodata->GetSelectedSkill().BattlePoint);
  }
  if (battleActor) battleActor->ChangeMaxBattlePoint(fixPoints.max(), selectPoints.max());
  SetBattlePoint();
}

void StageAnimationHandler::SetBattlePoint() {
  if (battleActor) battleActor->ChangeBattlePoint(fixPoints.now(), selectPoints.now());
}

void StageAnimationHandler::addBattlePoint() {
  fixPoints.addOne();
  selectPoints.addOne();
  SetBattlePoint();
}

void StageAnimationHandler::addBattlePoint(int index, int value) {
  if (index == StageUnitScript::fixedSkill) fixPoints.addWithin(value);
  if (index == StageUnitScript::additionalSkill1) selectPoints.addWithin(value);
  SetBattlePoint();
}

void StageAnimationHandler::SetBattlePointMax(int index) {
  if (index == StageUnitScript::fixedSkill) fixPoints.fill();
  if (index == StageUnitScript::additionalSkill1) selectPoints.fill();
  SetBattlePoint();
}

void StageAnimationHandler::initBattlePoint(bool isFix) {
  (isFix ? fixPoints : selectPoints).clear();
  SetBattlePoint();
}

void StageAnimationHandler::playCountMax() {
  if (!IsFixSkillState()) fixPoints.fill();
  if (!IsSelectSkillState()) selectPoints.fill();
  SetBattlePoint();
}

void StageAnimationHandler::playCountReset() {
  fixPoints.clear();
  selectPoints.clear();
  SetBattlePoint();
}

void StageAnimationHandler::playGetCountFirstEnemy() {
  fixPoints.markAsGift();
  selectPoints.markAsGift();
  playCountMax();
}

void StageAnimationHandler::removeGetCountFirstEnemy(bool isFix) {
  if ((isFix ? fixPoints : selectPoints).takeGiftBack()) SetBattlePoint();
}

void StageAnimationHandler::removeGetCountFirstEnemy() {
  removeGetCountFirstEnemy(true);
  removeGetCountFirstEnemy(false);
}

void StageAnimationHandler::CheckBuffGetCountEnemy() {
  for (const Actor& enemy : enemiesOf(object()))
    if (const StageAIHandler* ai = StageAIHandler::of(enemy); ai && ai->buffHandler)
      ai->buffHandler->CheckGetCountEnemy();
}

#include "battle/buffs/kinds/combat_buffs.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/sides.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"

void BuffTargetReset::DoBegin() {
  IBuff::DoBegin();
  buffhandler->RemoveTarget();
}

void BuffDontTarget::DoBegin() {
  IBuff::DoBegin();
  buffhandler->RemoveTarget();
}

void BuffDontTarget::DoEnd() {
  IBuff::DoEnd();
  for (const GameObject& enemy : enemiesOf(Target))
    if (StageAIHandler* const ai = StageAIHandler::of(enemy)) ai->retargeting();
}

void BuffRegenHp::DoBegin() {
  IBuff::DoBegin();
  const float raised = 1 + buffhandler->getBuffValue(Unit::BUFF_KIND::BUFF_REGEN_HP_RATE) * 0.01f;
  anihandler->playRegenHP(int(Script->Value * raised * 0.01f * float(unitstatus->GetBaseHP())));
}

void BuffLowUnitDeath::DoBegin() {
  IBuff::DoBegin();
  anihandler->PlayLowUnitDeath(Attacker, Script->Value);
}

void BuffTimeLimitDamage::DoBegin() {
  IBuff::DoBegin();
  anihandler->doTimeLimitDamage(Attacker, Script->Value, Script->Timer);
}

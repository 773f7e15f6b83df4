#include "battle/buffs/kinds/control_buffs.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/units/stage_animation_handler.h"

void BuffKnockDown::DoBegin() {
  IBuff::DoBegin();
  if (!aihandler->isSuperMonsterPart) anihandler->SendKnockDown(Attacker, Script->Value);
}

void BuffKnockBack::DoBegin() {
  IBuff::DoBegin();
  if (!anihandler->IsSuperMonster()) anihandler->SendKnockBack(Attacker, Script->Value);
}

void HoldingBuff::DoBegin() {
  IBuff::DoBegin();
  anihandler->PlayDebuffMove();
}

void BuffFear::DoBegin() {
  IBuff::DoBegin();
  anihandler->playFear(removeTime, Attacker);
}

void BuffProvoke::DoBegin() {
  IBuff::DoBegin();
  anihandler->playProvoke(removeTime, Attacker);
}

void BuffProvoke::DoEnd() {
  IBuff::DoEnd();
  // Else it is provoked anew, by another or by the same. An older one may still hold when the newer's giver falls.
  if (anihandler->provokeTarget == Attacker && !buffhandler->getProvokeBuffExist())
    anihandler->playProvoke(0, buffhandler->lastProvoker());
}

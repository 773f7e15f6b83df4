#include "battle/buffs/kinds/nature_buffs.h"

#include "battle/buffs/buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/running_battle.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"

void BuffBodyChange::DoBegin() {
  IBuff::DoBegin();
  anihandler->bodyChange();
}

void BuffBodyChange::DoEnd() {
  IBuff::DoEnd();
  anihandler->bodyChange();
}

void PassiveDelBuff::DoBegin() {
  IBuff::DoBegin();
  buffhandler->removeRaceAllPassiveBuff(race());
}

// It also ends with a death, and the dead give their team nothing.
void PassiveDelBuff::DoEnd() {
  IBuff::DoEnd();
  if (unitstatus->isDie()) return;
  buffhandler->addUnitBuff(false, false);
  if (const auto hub = running::hub(); hub && hub->buffmanager)
    hub->buffmanager->givePassiveBuffs(Target, false, false);
}

void BuffRevival::DoBegin() {
  IBuff::DoBegin();
  buffhandler->AddRevival(*this);
}

void BuffSupportRevival::DoBegin() {
  IBuff::DoBegin();
  buffhandler->AddSupportRevival(*this);
}

void BuffHpUnderGet::DoBegin() {
  IBuff::DoBegin();
  buffhandler->AddHPUnderGet(*this);
}

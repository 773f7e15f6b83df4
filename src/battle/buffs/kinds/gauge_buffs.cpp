#include "battle/buffs/kinds/gauge_buffs.h"

#include "battle/buffs/stage_buff_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "core/base/mathfx.h"

void BuffCount::DoBegin() {
  IBuff::DoBegin();
  anihandler->ChangeMaxBattlePoint();
}

void BuffCountMax::DoBegin() {
  IBuff::DoBegin();
  anihandler->playCountMax();
}

void BuffCountReset::DoBegin() {
  IBuff::DoBegin();
  anihandler->playCountReset();
}

void BuffChanceNormalAtk::DoBegin() {
  IBuff::DoBegin();
  buffhandler->chanceAtkCount = Mathfx::ROUND(Script->Value2);
}

void BuffChanceNormalAtk::DoEnd() {
  IBuff::DoEnd();
  buffhandler->chanceAtkCount = 1;
}

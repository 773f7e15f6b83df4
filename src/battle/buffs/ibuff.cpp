#include "battle/buffs/ibuff.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/buff_string.h"
#include "data/tables/stage_unit_script.h"

namespace {

constexpr float linkSkillTime = 2;  // factor for the duration of buffs from a link skill

bool isInLinkSkill(const GameObject& unit) {
  const auto actions = unit ? unit->get<StageAnimationHandler>() : nullptr;
  return actions && actions->isLinkSkill;
}

}  // namespace

void IBuff::InitBuff(const GameObject& attacker, const GameObject& target, TableRow<BuffScript> script,
                     BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex, bool isLoop) {
  Attacker = attacker;
  Target = target;
  Script = std::move(script);
  AddType = addType;
  AddIndex = addIndex;
  AddBuffIndex = addBuffIndex;
  IsLoop = isLoop;
  removeTime = isInLinkSkill(attacker) ? Script->Timer * linkSkillTime : Script->Timer;

  aihandler = target->get<StageAIHandler>();
  anihandler = target->get<StageAnimationHandler>();
  buffhandler = target->get<StageBuffHandler>();
  unitstatus = target->get<StageUnitStatus>();
}

void IBuff::InitActiveBuff(const GameObject& attacker, const GameObject& target, TableRow<BuffScript> script,
                           bool isLoop) {
  InitBuff(attacker, target, std::move(script), BUFF_ADD_TYPE::ACTIVE, 0, 0, isLoop);
}

void IBuff::DoBegin() {
  if (IsAddEffectOK()) buffhandler->playEffect(*Script);
  if (!IsPassive()) unitstatus->UpdateHP();  // the maximum may have changed
}

// Subtracts ticks in single precision, so a buff of 3 seconds lasts 31 ticks.
void IBuff::DoProcess() {
  removeTime -= tick;
  if (removeTime <= 0) buffhandler->removeActiveBuff(*this);
}

void IBuff::DoEnd() {
  if (Script->EffectLoop != 0 && buffhandler) {
    buffhandler->removeEffect(Script->Effect1);
    buffhandler->removeEffect(Script->Effect2);
  }
  if (!IsPassive() && anihandler) anihandler->updateDebuff();
  if (unitstatus && !unitstatus->isDie()) unitstatus->setCurHpUnderMaxHp();
}

std::string IBuff::BuffToString() const {
  const TableRow<BuffString> wording = BuffString::GET(int(Script->Kind));
  return wording ? wording->BuffToString(Script->Value, removeTime, Script->Value2) : "";
}

// The passive buffs of ordinary monsters show no effects, because these monsters come in crowds.
bool IBuff::IsAddEffectOK() const { return !IsPassive() || unitstatus->getUnit()->kind != Unit::KIND::MOB; }

bool IBuff::IsSameBuff(const GameObject& attacker, const TableRow<BuffScript>& script, BUFF_ADD_TYPE addType,
                       int addIndex, int addBuffIndex) const {
  return Attacker == attacker && Script->ID == script->ID && AddType == addType && AddIndex == addIndex &&
         AddBuffIndex == addBuffIndex;
}

#include "battle/buffs/kinds/movement_buffs.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/movement_commands.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/config.h"
#include "battle/units/stage_animation_handler.h"

namespace {

constexpr float upToTarget = -1;  // in place of a distance

}  // namespace

void BuffCharge::DoBegin() {
  IBuff::DoBegin();
  anihandler->chargeAttack(upToTarget);
}

void BuffCharge2::DoBegin() {
  IBuff::DoBegin();
  anihandler->chargeNoKnockBackAttack();
}

void BuffCharge3::DoBegin() {
  IBuff::DoBegin();
  anihandler->chargeAttackFarEnemy();
}

void BuffCollision::DoBegin() {
  IBuff::DoBegin();
  anihandler->chargeAttack(Script->Value);
}

void BuffCollision2::DoBegin() {
  IBuff::DoBegin();
  anihandler->CollisionAttack();
}

void BuffTeleport::DoBegin() {
  IBuff::DoBegin();
  anihandler->teleport(Script->Value);
}

void BuffTeleport::DoProcess() {
  IBuff::DoProcess();
  if (removeTime <= 0 && !unitstatus->isDie()) buffhandler->addActiveBuff(Config::BUFF_ID_DONT_TARGET, nullptr);
}

void BuffPositionChange::DoBegin() {
  IBuff::DoBegin();
  if (Attacker) Command::send(Attacker, commands::PlaceChange{Target});
}

void BuffHeroOut::DoBegin() {
  IBuff::DoBegin();
  buffhandler->PlayHeroOut(Script->Timer);
}

void BuffPulling::DoBegin() {
  IBuff::DoBegin();
  const HeroSkill* const skill = anihandler->GetCurrentSkill();
  if (!skill) return;
  Units targets;
  aihandler->getSkillTarget(*skill, targets, true);
  anihandler->pulling(targets);
}

void BuffPulling2::DoBegin() {
  IBuff::DoBegin();
  anihandler->pulling(aihandler->GetMostFarTarget());
}

#include "battle/boss/super_monster_animation_handler.h"

#include "battle/ai/skill_range_manager.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/ground.h"
#include "data/tables/stage_unit_script.h"

using namespace engine;

REGISTER(SuperMonsterAnimationHandler)

void SuperMonsterAnimationHandler::init() {
  supermonsterController = object().get<SuperMonsterController>();
  StageAnimationHandler::init();
}

void SuperMonsterAnimationHandler::SetRotation(Quat rotation) {
  if (GetNowState() == ActorState::SUMMON_TURN || (supermonsterController && supermonsterController->turnsFreely()))
    StageAnimationHandler::SetRotation(rotation);
}

float SuperMonsterAnimationHandler::GetEulerY() {
  return object().euler().y + supermonsterController->GetSkillPartRotationY(GetCurrentSkillAnimationIndex());
}

GameObject SuperMonsterAnimationHandler::getSkillPart() {
  return supermonsterController->GetSkillPart(GetCurrentSkillAnimationIndex());
}

Vec3 SuperMonsterAnimationHandler::GetSkillDirection() { return turned(axis::forward, GetEulerY()); }

void SuperMonsterAnimationHandler::SetSkillRangeImage(int skillIndex) {
  const HeroSkill& skill = script->GetSkill(skillIndex);
  aimingPart = getSkillPart();
  resourcemanager->skillrangemanager->SetRange(aimingPart, GetEulerY(), skill.Type, GetSkillValue1(skill),
                                               GetSkillValue2(skill));
}

void SuperMonsterAnimationHandler::RemoveSkillRangeImage() {
  if (aimingPart) resourcemanager->skillrangemanager->RemoveRange(std::exchange(aimingPart, nullptr));
}

// While the boss's special skill exposes its special part, melee hits on the boss go to that part.
void SuperMonsterAnimationHandler::doDamageEvent(HitEvent hit, bool isMelee) {
  const bool isOpen = isMelee && supermonsterController && supermonsterController->IsPlaySpecialSkill();
  if (StageAnimationHandler* part = isOpen ? of(supermonsterController->GetSpecialPart()) : nullptr)
    return part->doDamageEvent(hit, true);
  StageAnimationHandler::doDamageEvent(hit, isMelee);
}

void SuperMonsterAnimationHandler::doAttackerDamageEvent() {
  if (const Ref<CameraManager> camera = battle::camera()) camera->shakeCameraForSuperMonster();
}

void SuperMonsterAnimationHandler::playCheckDie(const Actor& killer) {
  for (const Actor& each : supermonsterController->subParts) {
    StageAnimationHandler* part = of(each);
    if (!part || !part->status || part->status->isDie()) continue;
    part->status->SetHP(0);
    part->checkDie(killer);
  }
}

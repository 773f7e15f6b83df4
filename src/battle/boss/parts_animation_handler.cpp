#include "battle/boss/parts_animation_handler.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/game_time_manager.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/assets/object_pool.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"

using namespace engine;

REGISTER(PartsAnimationHandler)

namespace {

constexpr float slowMotionSeconds = 0.075f;  // game time

// Plays the effect in the scene, not on the part, because the part may vanish.
void playEffect(const std::string& name, Vec3 position) {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  const GameObject effect = pool->doInstantiate(FxEffectUtil::effectNamed(name), position, noRotation);
  if (effect) pool->doDestroy(effect, effect->get<FxEffect>()->_totalTime);
}

}  // namespace

void PartsAnimationHandler::SetCollider(bool flag) {
  if (!flag || !isDontTargetPart) StageAnimationHandler::SetCollider(flag);
}

float PartsAnimationHandler::GetEulerY() {
  const StageAIHandler* boss = StageAIHandler::of(core);
  return boss ? boss->aniHandler->GetEulerY() : StageAnimationHandler::GetEulerY();
}

void PartsAnimationHandler::playCheckDie(const Actor& killer) {
  if (isDiePart) return;
  if (SuperMonsterController::wasPartAlive(partsIndex)) hurtCore(killer);
  showDestruction();
  SetDeathDirection();
}

int PartsAnimationHandler::damageToBoss() const { return truncated(battleData->GetBaseMaxHPNonBuff()); }

void PartsAnimationHandler::hurtCore(const Actor& killer) const {
  sendCommandDoDamageEvent(core, {.attacker = killer, .damage = damageToBoss(), .secondary = true});
}

void PartsAnimationHandler::showDestruction() {
  if (actorFxEvent) actorFxEvent->SetHPShader(0, status->GetBaseHP());
  battle::hub()->gameTimeManager->playSlowCamera(slowMotionSeconds);
  if (const Ref<CameraManager> camera = battle::camera(); camera && core) camera->StartPartsDieCameraAnimation(core);
  playEffect(partsInfo.deathEffectTemplate, object().position());
  // Shown over the core, because a unit's texts vanish with the unit.
  if (const StageAIHandler* boss = StageAIHandler::of(core))
    boss->aniHandler->SetBuffText(BuffTextManager::TEXT_TYPE::DEBUFF, Lang::MSG("DESTROY_SUMMON_PART"));
}

void PartsAnimationHandler::SetDeathDirection() {
  if (std::exchange(isDiePart, true)) return;
  if (partsInfo.deathDirection == SummonPartInfo::PART_DEATH_DIRECTION::REMOVE_PART) object().setActive(false);
  if (partsInfo.deathEffect == SummonPartInfo::PART_DEATH_EFFECT::SKILL_CHANGE && core)
    core->get<StageUnitStatus>()->herodata->ChangeAdditionalSkill();
}

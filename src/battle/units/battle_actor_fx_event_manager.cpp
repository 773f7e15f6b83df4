#include "battle/units/battle_actor_fx_event_manager.h"

#include "battle/buffs/stage_buff_handler.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/tween/fx_throw_n_target.h"
#include "battle/units/stage_animation_handler.h"

using namespace engine;

namespace {

template <class T>
Ref<T> partOf(const GameObject& target) {
  return target ? target->get<T>() : nullptr;
}

void flinch(const GameObject& target) {
  if (const Ref<ClipPlayer> clips = partOf<ClipPlayer>(target)) clips->crossFade("damage");
}

void flash(const GameObject& target) {
  if (const Ref<ActorFxEvent> looks = partOf<ActorFxEvent>(target)) looks->SetDamageShader(true);
}

}  // namespace

void BattleActorFxEventManager::ThrowEvent(ActorFxEvent& afe, int index, bool) {
  const GameObject prefab = afe.GetFxEffectPrefab(index);
  if (!afe.hasTargets()) FxEffectUtil::MakeThrowFxEffect(prefab, afe.object(), afe.object(), false);
  for (const GameObject& target : afe.getTargets()) FxEffectUtil::MakeThrowFxEffect(prefab, afe.object(), target, true);
}

void BattleActorFxEventManager::ThrowAheadEvent(ActorFxEvent& afe, int index, bool) {
  FxEffectUtil::MakeThrowNTargetShowroom(afe.GetFxEffectPrefab(index), afe.object());
}

void BattleActorFxEventManager::DamageEvent(ActorFxEvent& afe, int index) {
  DamageEventNRD(afe, index);
  for (const GameObject& target : afe.getTargets()) flash(target);
}

void BattleActorFxEventManager::TargetEvent(ActorFxEvent& afe, int index) {
  for (const GameObject& target : afe.getTargets()) afe.showEffectOn(target, index);
}

void BattleActorFxEventManager::DamageEventNRD(ActorFxEvent& afe, int index) {
  for (const GameObject& target : afe.getTargets()) {
    flinch(target);
    afe.showEffectOn(target, index);
  }
}

void BattleActorFxEventManager::Buff(ActorFxEvent& afe) {
  if (!castsBuffs()) return;
  if (const Ref<StageAnimationHandler> caster = afe.object().get<StageAnimationHandler>())
    caster->addBuffShowRoom(afe.getTargets().empty() ? nullptr : afe.getTargets().front());
}

void BattleActorFxEventManager::playTriggerStay(FxThrowNTarget& projectile, const GameObject& attacker,
                                                const GameObject& target, const SkillBuffs& buffs) {
  if (attacker == target) return;
  projectile.showHitEffect(target);
  flash(target);
  AddBuff12(attacker, target, buffs);
  projectile.checkDestroy();
}

void BattleActorFxEventManager::AddBuff12(const GameObject& attacker, const GameObject& target,
                                          const SkillBuffs& buffs) {
  const Ref<StageBuffHandler> handler = partOf<StageBuffHandler>(target);
  for (const int id : {buffs.buff1, buffs.buff2})
    if (id > 0 && handler) handler->addActiveBuffShowRoom(id, attacker);
}

// Handles clip events and projectile hits in a battle: the attacker's AI selects the targets, and each of them takes
// the damage and the buffs.
#pragma once

#include "battle/fx/actor_fx_event_manager.h"
#include "core/base/game_object.h"

class StageActorFxEventManager : public IActorFxEventManager {
 public:
  void ThrowEvent(ActorFxEvent& afe, int index, bool includeBuff) override;
  void ThrowAheadEvent(ActorFxEvent& afe, int index, bool includeBuff) override;
  void DamageEvent(ActorFxEvent& afe, int index) override;
  void TargetEvent(ActorFxEvent& afe, int index) override;
  void DamageEventNRD(ActorFxEvent& afe, int index) override;
  void Buff(ActorFxEvent& afe) override;
  void ExplosionDamageEvent(ActorFxEvent& afe, int index) override;
  void SetDamage(const GameObject& attacker, const GameObject& target) override;
  void playTriggerStay(FxThrowNTarget& projectile, const GameObject& attacker, const GameObject& target,
                       const SkillBuffs& buffs) override;
  void AddBuff12(const GameObject& attacker, const GameObject& target, const SkillBuffs& buffs) override;
};

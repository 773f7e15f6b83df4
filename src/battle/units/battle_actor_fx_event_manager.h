// Handles clip events where there is NO battle, as in the show room: the targets that were set on the actor flinch and
// show the effects, but lose no hit points.
#pragma once

#include "battle/fx/actor_fx_event_manager.h"
#include "core/base/game_object.h"

class BattleActorFxEventManager : public IActorFxEventManager {
 public:
  static inline bool (*castsBuffs)() = [] { return false; };  // set by the show room

  void ThrowEvent(ActorFxEvent& afe, int index, bool includeBuff) override;
  void ThrowAheadEvent(ActorFxEvent& afe, int index, bool includeBuff) override;
  void DamageEvent(ActorFxEvent& afe, int index) override;
  void TargetEvent(ActorFxEvent& afe, int index) override;
  void DamageEventNRD(ActorFxEvent& afe, int index) override;
  void Buff(ActorFxEvent& afe) override;
  void ExplosionDamageEvent(ActorFxEvent&, int) override {}
  void SetDamage(const GameObject&, const GameObject&) override {}
  void playTriggerStay(FxThrowNTarget& projectile, const GameObject& attacker, const GameObject& target,
                       const SkillBuffs& buffs) override;
  void AddBuff12(const GameObject& attacker, const GameObject& target, const SkillBuffs& buffs) override;
};

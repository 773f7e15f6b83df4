// Who decides what the events of a unit's clips and the hits of its projectiles mean: in a battle damage and buffs, in
// the show room only their looks.
#pragma once

#include "battle/fx/skill_buffs.h"
#include "core/base/game_object.h"

class ActorFxEvent;
class FxThrowNTarget;

// `index` picks one of the actor's effect templates.
class IActorFxEventManager {
 public:
  virtual ~IActorFxEventManager() = default;

  // A projectile for each target, and one that flies ahead for all.
  virtual void ThrowEvent(ActorFxEvent& afe, int index, bool includeBuff) = 0;
  virtual void ThrowAheadEvent(ActorFxEvent& afe, int index, bool includeBuff) = 0;
  virtual void DamageEvent(ActorFxEvent& afe, int index) = 0;
  // Only the effect, on the targets.
  virtual void TargetEvent(ActorFxEvent& afe, int index) = 0;
  // The targets flinch and lose nothing.
  virtual void DamageEventNRD(ActorFxEvent& afe, int index) = 0;
  virtual void Buff(ActorFxEvent& afe) = 0;
  virtual void ExplosionDamageEvent(ActorFxEvent& afe, int index) = 0;

  // A projectile has reached its target, or has touched something on its way ahead.
  virtual void SetDamage(const GameObject& attacker, const GameObject& target) = 0;
  virtual void playTriggerStay(FxThrowNTarget& projectile, const GameObject& attacker, const GameObject& target,
                               const SkillBuffs& buffs) = 0;
  virtual void AddBuff12(const GameObject& attacker, const GameObject& target, const SkillBuffs& buffs) = 0;

  // With 1 the hero lets go of its item; otherwise that is back in its hand. The same everywhere.
  void PickOffItem(int isPickOff, int id, const GameObject& mainBone, const GameObject& item,
                   const GameObject& itemEquipParent);
};

class ActorFxEventManager {
 public:
  static void setManager(bool IsShowRoom);
  // That of the show room until another is set.
  static IActorFxEventManager& getInstance();
};

// Decides what the events of a unit's clips and the hits of its projectiles do: in a battle they deal damage and apply
// buffs, in the show room they only show effects.
#pragma once

#include "battle/fx/skill_buffs.h"
#include "core/base/game_object.h"

class ActorFxEvent;
class FxThrowNTarget;

// `index` picks one of the actor's effect templates.
class IActorFxEventManager {
 public:
  virtual ~IActorFxEventManager() = default;

  // ThrowEvent sends a projectile at each target, ThrowAheadEvent a single one that flies straight ahead.
  virtual void ThrowEvent(ActorFxEvent& afe, int index, bool includeBuff) = 0;
  virtual void ThrowAheadEvent(ActorFxEvent& afe, int index, bool includeBuff) = 0;
  virtual void DamageEvent(ActorFxEvent& afe, int index) = 0;
  // Shows only the effect, on the targets.
  virtual void TargetEvent(ActorFxEvent& afe, int index) = 0;
  // The targets play their hit reaction, but lose no hit points.
  virtual void DamageEventNRD(ActorFxEvent& afe, int index) = 0;
  virtual void Buff(ActorFxEvent& afe) = 0;
  virtual void ExplosionDamageEvent(ActorFxEvent& afe, int index) = 0;

  // Called when a projectile has reached its target (SetDamage), or has touched something on its way (playTriggerStay).
  virtual void SetDamage(const GameObject& attacker, const GameObject& target) = 0;
  virtual void playTriggerStay(FxThrowNTarget& projectile, const GameObject& attacker, const GameObject& target,
                               const SkillBuffs& buffs) = 0;
  virtual void AddBuff12(const GameObject& attacker, const GameObject& target, const SkillBuffs& buffs) = 0;

  // 1 detaches the item from the hero's hand, 0 puts it back. The same in battles and in the show room.
  void PickOffItem(int isPickOff, int id, const GameObject& mainBone, const GameObject& item,
                   const GameObject& itemEquipParent);
};

class ActorFxEventManager {
 public:
  static void setManager(bool IsShowRoom);
  // Returns the show room's manager until setManager is called.
  static IActorFxEventManager& getInstance();
};

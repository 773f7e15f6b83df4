// Component on every unit's model. Animation clips call its operations by name to show effects, to deal damage and to
// apply buffs; the ActorFxEventManager decides which units are affected. It also sets the model's shading: the flash of
// a hit and the tint of a boss's part.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"

class ActorFxEvent : public engine::Component {
  COMPONENT(ActorFxEvent, engine::Component)
  using Renderers = std::vector<engine::Ref<engine::Renderer>>;

  std::vector<engine::Ref<engine::Template>> _fxEffects;  // clip events refer to these by index
  engine::Ref<engine::Clip> cameraClip;                   // camera clip of the chain skill; needed for a chain attack
  FIELDS(_fxEffects, cameraClip)

  engine::Ref<engine::Renderer> actorrenderer;  // renderer of the body, whose object has the model's name
  Renderers charRenderer;                       // the body first, then weapons and props
  bool IsSkipEffect = false;                    // if true, FxEffectEvent shows nothing

  // Called by events of the animation clips.
  void FxEffectEvent(int index);
  void Explosion(int index) { FxEffectEvent(index); }
  void ThrowEvent(int index);
  void ThrowBuffEvent(int index);
  void ThrowAheadEvent(int index);
  void ThrowAheadBuffEvent(int index);
  void DamageEvent(int index);
  void DamageEventNRD(int index);
  void TargetEvent(int index);
  void ExplosionDamageEvent(int index);
  void Buff();
  void PickOffItem(int isPickOff);
  void VisibleWeaponEvent() { ProjectileActive(1); }
  void InvisibleWeaponEvent() { ProjectileActive(0); }
  void ProjectileActive(int active);
  void TurnOnRenderer();
  void TurnOffRenderer();
  void SetDeadShader();
  OPERATIONS(FxEffectEvent, Explosion, ThrowEvent, ThrowBuffEvent, ThrowAheadEvent, ThrowAheadBuffEvent, DamageEvent,
             DamageEventNRD, TargetEvent, ExplosionDamageEvent, Buff, PickOffItem, VisibleWeaponEvent,
             InvisibleWeaponEvent, ProjectileActive, TurnOnRenderer, TurnOffRenderer, SetDeadShader)

  // Shading. `isHero`: whether the attacker is a hero.
  void SetDamageShader(bool isHero);
  void SetHPShader(int cur, int max);
  void ReturnShader();

  int GetFxEffectPrefabCount() const { return int(_fxEffects.size()); }
  GameObject GetFxEffectPrefab(int index) const;  // nullptr if out of range
  static GameObject GetFxEffectPrefab(const std::string& name);
  // Shows the effect on the unit, unless the player has switched such effects off.
  void showEffectOn(const GameObject& unit, int index) const;

  // Targets to use where there is no battle, as in the show room.
  void setTargets(const Units& targets) { _targets = targets; }
  bool hasTargets() const { return _targets.has_value(); }
  const Units& getTargets() const;

  void onCreated() override;
  void onEnabled() override;

 private:
  engine::Sequence flash(bool isHero);
  engine::Sequence blink();
  void findRenderers();
  void restore(engine::Renderer& renderer) const;

  Renderers weaponerenderers;
  std::optional<Units> _targets;
  std::string shader;  // the model's own shader
  engine::SequenceHandle coFlash, coSetHPBlinkShader;
  GameObject mainBone, item, itemEquipParent;
};

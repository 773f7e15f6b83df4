// Projectiles that fly to where their one target stood when they were thrown.
#pragma once

#include "battle/fx/skill_buffs.h"
#include "core/base/game_object.h"
#include "core/ui/tween/fx_base.h"
#include "engine/base/math.h"

// Flies straight, hits, and goes back to the pool.
class FxThrow : public FxBase {
  COMPONENT(FxThrow, FxBase)

  float velocity = 5;     // units a second
  float fadeTime = 0.8f;  // share of the flight after which a projectile that misses fades
  engine::Ref<engine::Template> hitEffect;
  FIELDS(velocity, fadeTime, hitEffect)

  // Data of the current flight.
  engine::Vec3 startPos{0};
  bool isHit = false;  // false: the projectile fades on its way, but still reaches the target
  GameObject actor, target;
  SkillBuffs buffs;
  int atkSort = 0;             // the skill's hit kind, for the sound
  bool isChainAttack = false;  // flies in real time

  void SetData(const GameObject& thrower, const GameObject& aim, bool hits, engine::Vec3 from,
               const SkillBuffs& carried);
  // Shows the hit effect and plays the hit sound on the victim.
  void showHit(const GameObject& victim) const;
  void showHitEffect(const GameObject& victim) const;
  void AttackSoundPlay(const GameObject& victim) const;

 protected:
  void Init() override;
  engine::Sequence OnExecute() override;

  // nextStep waits for the next step of the flight, stepTime is that step's length in seconds.
  engine::Wait nextStep() const;
  float stepTime() const;
  static void setAlpha(const engine::Ref<engine::Renderer>& renderer, const std::string& property, float alpha);

  std::vector<engine::Ref<engine::Renderer>> renderers;

 private:
  void SetAttackSound();
  void arrive();
};

// Flies in an arc and turns meanwhile. Only visual: it deals no damage.
class FxArrow : public FxThrow {
  COMPONENT(FxArrow, FxThrow)

  float _dampingValue = 0.9f;
  float _force = 0.1f;
  engine::Vec3 _startRotate{0}, _endRotate{0};
  FIELDS(_dampingValue, _force, _startRotate, _endRotate)

 protected:
  engine::Sequence OnExecute() override;
};

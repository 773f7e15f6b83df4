// Places pooled effects and projectiles at the nodes of a unit's model. The functions named Make... do nothing and
// return nullptr if there is no suitable template, if the actor has no ActorNode, or if the pool returns no instance.
#pragma once

#include <string>

#include "battle/fx/effect_layer_manager.h"
#include "battle/fx/skill_buffs.h"
#include "core/base/game_object.h"

class CinemaPlay;

class FxEffectUtil {
 public:
  // Returns the effect template that a table names; nullptr for "0". The table of a third-party server can name one
  // that is missing or is no effect: then it returns nullptr, too, and logs a warning once.
  static GameObject effectNamed(const std::string& name);

  // Places an effect as the template's FxEffect says. `scale` only applies with `isNotFollow` or `SetAsDummy`.
  static GameObject MakeFxEffectAtActorNode(const GameObject& prefab, const GameObject& actor,
                                            EffectLayerManager::LAYER layer = EffectLayerManager::default_effect,
                                            float scale = 1);
  // For the cut-scene of a chain attack: the effect plays at normal speed, however slowly the battle runs.
  static GameObject MakeFxEffectAtActorNodeChain(const GameObject& prefab, const GameObject& actor, float scale = 1);
  // Places `count` copies. If there are at most five, they are fanned out.
  static void MakeFxEffectAtActorNodeCount(const GameObject& prefab, const GameObject& actor, int count);

  // Throws a projectile to the target's current position.
  static GameObject MakeThrowFxEffect(const GameObject& prefab, const GameObject& actor, const GameObject& target,
                                      bool isHit, const SkillBuffs& buffs = {});
  // Throws a projectile straight ahead, a little beyond the actor's reach; it hits what it touches. In the show room it
  // flies as far as its template says.
  static GameObject MakeThrowNTarget(const GameObject& prefab, const GameObject& actor, const SkillBuffs& buffs = {});
  static GameObject MakeThrowNTargetShowroom(const GameObject& prefab, const GameObject& actor,
                                             const SkillBuffs& buffs = {});

  static void SetParticleSpeed(const GameObject& actor, const GameObject& effect, bool IsChainPlaying);
  static void SetParticleSpeedNoChain(const GameObject& actor, const GameObject& effect);
  static void SetParticleSpeedChain(const GameObject& effect);
  // Returns the time scale for which the actor's effects must compensate: that of its chain skill or of a boss's
  // entrance, otherwise 1.
  static float GetTimeScale(const GameObject& actor);
  static engine::Ref<CinemaPlay> GetCinemaPlay();  // nullptr outside a battle
  // Whether the player has switched on hit effects, and camera shake.
  static bool AreEffectsShown();
  static bool IsCameraShaken();
};

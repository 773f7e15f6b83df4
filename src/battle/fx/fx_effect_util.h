// Puts pooled effects and projectiles at the nodes of a unit's model. All give none, and do nothing, without a
// template, without the actor's ActorNode, or while the pool hands nothing out.
#pragma once

#include <string>

#include "battle/fx/effect_layer_manager.h"
#include "battle/fx/skill_buffs.h"
#include "core/base/game_object.h"

class CinemaPlay;

class FxEffectUtil {
 public:
  // The template that a table names, "0" for none. Another's server can name one that this program lacks, or that is no
  // effect: nothing is seen then, and the log tells once.
  static GameObject effectNamed(const std::string& name);

  // As the template's FxEffect says. One that hangs on its node takes no `scale`.
  static GameObject MakeFxEffectAtActorNode(const GameObject& prefab, const GameObject& actor,
                                            EffectLayerManager::LAYER layer = EffectLayerManager::default_effect,
                                            float scale = 1);
  // For the cut-scene of a chain attack: at its own pace however slowly the battle runs.
  static GameObject MakeFxEffectAtActorNodeChain(const GameObject& prefab, const GameObject& actor, float scale = 1);
  // Up to five copies are fanned out.
  static void MakeFxEffectAtActorNodeCount(const GameObject& prefab, const GameObject& actor, int count);

  // Flies to where the target stands now.
  static GameObject MakeThrowFxEffect(const GameObject& prefab, const GameObject& actor, const GameObject& target,
                                      bool isHit, const SkillBuffs& buffs = {});
  // Flies ahead, a little beyond the actor's reach, and hits what it touches; in the show room as far as its template
  // says.
  static GameObject MakeThrowNTarget(const GameObject& prefab, const GameObject& actor, const SkillBuffs& buffs = {});
  static GameObject MakeThrowNTargetShowroom(const GameObject& prefab, const GameObject& actor,
                                             const SkillBuffs& buffs = {});

  static void SetParticleSpeed(const GameObject& actor, const GameObject& effect, bool IsChainPlaying);
  static void SetParticleSpeedNoChain(const GameObject& actor, const GameObject& effect);
  static void SetParticleSpeedChain(const GameObject& effect);
  // The slow motion that the actor's effects must make up for: that of its chain skill or of a boss's entrance, else 1.
  static float GetTimeScale(const GameObject& actor);
  static engine::Ref<CinemaPlay> GetCinemaPlay();  // none outside a battle
  // The player's choices, for attacks and skills.
  static bool AreEffectsShown();
  static bool IsCameraShaken();
};

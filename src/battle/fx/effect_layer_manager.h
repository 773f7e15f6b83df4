// Assigns a battle's effects to the layers that the player's settings, power saving and chain attacks show or hide.
#pragma once

#include "core/base/game_object.h"

class EffectLayerManager {
 public:
  // The names are also those of the scene's layers.
  enum LAYER {
    default_effect = 0,
    buff_debuff_effect = 1,
    attack_skill_effect = 2,
    death_effect = 3,
    chain_attack = 4,
    light_set = 5,  // the stage and the models of the units
    supermonster_parts = 6,
    chain_attack_effect = 7,
    chain_attack_camera_effect = 8,
  };

  static EffectLayerManager& getInstance();
  // Returns the layer's number in the scene.
  static int indexOf(LAYER layer);

  // Moves the effect and all its children to the layer.
  void setLayer(const GameObject& effect, LAYER layer);
  // Replaces default_effect by the layer of the hero's current action: an attack, a skill or a chain skill.
  void setLayer(const GameObject& hero, const GameObject& effect, LAYER layer);
  // Moves an actor's model into the cut-scene or out of it; the effects on it keep their layers.
  void setLayerChainAttack(const GameObject& effect, LAYER layer);

  // Show or hide layers in the main camera.
  void toggleLayer(LAYER layer, bool isOn);
  void toggleAll(bool isOn);
  // Show or hide one side's elements in the interface.
  void toggleSkillLayer(bool isBlue, bool isOn);
  void toggleDamageLayer(bool isBlue, bool isOn);
  void toggleHPGaugeLayer(bool isBlue, bool isOn);
};

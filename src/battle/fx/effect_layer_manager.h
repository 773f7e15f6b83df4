// Sorts a battle's effects onto the layers that the player, the power saving and the chain attack show or hide.
#pragma once

#include "core/base/game_object.h"

class EffectLayerManager {
 public:
  // Also the names of the layers.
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
  // Its number among the layers of the scene.
  static int indexOf(LAYER layer);

  // The effect with all that it holds.
  void setLayer(const GameObject& effect, LAYER layer);
  // In place of default_effect it takes the layer of what the hero is doing.
  void setLayer(const GameObject& hero, const GameObject& effect, LAYER layer);
  // Moves an actor's model into the cut-scene or out of it; the effects on it keep their layers.
  void setLayerChainAttack(const GameObject& effect, LAYER layer);

  // In the main camera.
  void toggleLayer(LAYER layer, bool isOn);
  void toggleAll(bool isOn);
  // Of one side, in the interface.
  void toggleSkillLayer(bool isBlue, bool isOn);
  void toggleDamageLayer(bool isBlue, bool isOn);
  void toggleHPGaugeLayer(bool isBlue, bool isOn);
};

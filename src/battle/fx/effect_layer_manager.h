// What of a battle's effects the player wants to see. So far only the layers of the world.
#pragma once

class EffectLayerManager {
 public:
  // Also the names of the layers.
  enum LAYER {
    default_effect = 0,
    buff_debuff_effect = 1,
    attack_skill_effect = 2,
    death_effect = 3,
    chain_attack = 4,
    light_set = 5,
    supermonster_parts = 6,
    chain_attack_effect = 7,
    chain_attack_camera_effect = 8,
  };

  static EffectLayerManager& getInstance();

  void toggleLayer(LAYER layer, bool isOn);
  // Of one side, in the interface.
  void toggleSkillLayer(bool /*isBlue*/, bool /*isOn*/) {}
  void toggleHPGaugeLayer(bool /*isBlue*/, bool /*isOn*/) {}
};

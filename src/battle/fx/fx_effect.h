// Settings of an effect template: how it is placed on a unit and how long it stays. By default it moves and turns with
// its node.
#pragma once

#include <vector>

#include "battle/fx/actor_node.h"
#include "core/assets/reusable.h"
#include "core/base/game_object.h"

class FxEffect : public Reusable {
  COMPONENT(FxEffect, Reusable)

  ActorNode::Type _node = ActorNode::Type::ModelHead;
  float _totalTime = 2;      // seconds until it returns to the pool; 0: the caller returns it
  bool SetAsDummy = false;   // follows its node over the ground, upright
  bool getYPos = false;      // with SetAsDummy: also follows the node's height
  bool isNotFollow = false;  // stays where it was created
  bool IsTrail = false;      // draws a trail, so the pool can't reuse it
  FIELDS(_node, _totalTime, SetAsDummy, getYPos, isNotFollow, IsTrail)

  engine::Vec3 GetBaseScale() const;  // for templates: the initial scale of their effects
  const std::vector<engine::Ref<engine::ParticleSystem>>& particles() const { return particles_; }
  void setSpeed(float speed);  // of all its particles and animators
  void resetChanges();         // restores the particles' looping, and stops following a node

  bool isReusable() const override { return !IsTrail; }
  void onCreated() override;
  void onEnabled() override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> particles_;
  std::vector<bool> loops_;  // by particle system: whether the template lets it loop
  std::vector<engine::Ref<engine::Animator>> animators_;
};

// How an effect template is placed on a unit and how long it stays. Without a flag it hangs on its node.
#pragma once

#include <vector>

#include "battle/fx/actor_node.h"
#include "core/assets/reusable.h"
#include "core/base/game_object.h"

class FxEffect : public Reusable {
  COMPONENT(FxEffect, Reusable)

  ActorNode::Type _node = ActorNode::Type::ModelHead;
  float _totalTime = 2;      // seconds until it goes back to the pool; 0: whoever placed it takes it away
  bool SetAsDummy = false;   // follows its node over the ground, upright
  bool getYPos = false;      // and then also in height
  bool isNotFollow = false;  // stays where it began
  bool IsTrail = false;      // it draws a trail, and so can't be used again elsewhere
  FIELDS(_node, _totalTime, SetAsDummy, getYPos, isNotFollow, IsTrail)

  engine::Vec3 GetBaseScale() const;  // asked of a template: how large its effects begin
  const std::vector<engine::Ref<engine::ParticleSystem>>& particles() const { return particles_; }
  void setSpeed(float speed);  // of all its particles and animators
  void renew();                // takes back what its last user has changed

  bool isReusable() const override { return !IsTrail; }
  void onCreated() override;
  void onEnabled() override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> particles_;
  std::vector<bool> loops_;  // of the particles, as the template has it
  std::vector<engine::Ref<engine::Animator>> animators_;
};

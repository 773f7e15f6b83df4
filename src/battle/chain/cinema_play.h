// The cut-scene of a chain attack. So far it plays none, and only sets the pace of what has joined it.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/component.h"

class CinemaPlay : public engine::Component {
  COMPONENT(CinemaPlay, engine::Component)

  enum AnimationType { ActorAnimation = 0, ActorEffect = 1, SkillMessage = 4 };

  // A clip, an animator or particles, by the way in which its speed is set; that must be safe once the thing is gone.
  void AddAnimationData(AnimationType type, std::function<void(float speed)> setSpeed, float speed);
  void SetAnimationDataSpeed(AnimationType type, float speed);
  void OnCinemaCameraFilter() {}
  void OffCinemaCameraFilter() {}

 private:
  std::vector<std::pair<AnimationType, std::function<void(float)>>> animations;
};

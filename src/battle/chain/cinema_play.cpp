#include "battle/chain/cinema_play.h"

REGISTER(CinemaPlay)

void CinemaPlay::AddAnimationData(AnimationType type, std::function<void(float speed)> setSpeed, float speed) {
  setSpeed(speed);
  animations.emplace_back(type, std::move(setSpeed));
}

void CinemaPlay::SetAnimationDataSpeed(AnimationType type, float speed) {
  for (const auto& [itsType, setSpeed] : animations)
    if (itsType == type) setSpeed(speed);
}

#include "engine/motion/animated.h"

#include "engine/scene/active_list.h"

namespace engine {

REGISTER(Animated)

namespace {

ActiveList<Animated> active;
// Components that a clip's event has activated during `animateAll`. Its loop skips them, so they are animated after it:
// they must not be drawn before their first pose.
ActiveList<Animated> newcomers;
bool isWalking = false;

}  // namespace

void Animated::onEnabled() {
  active.join(*this);
  if (isWalking) newcomers.join(*this);
}

void Animated::onDisabled() {
  active.leave(*this);
  newcomers.leave(*this);
}

void Animated::animateAll() {
  const auto animate = [](Animated& animated) { animated.animate(); };
  isWalking = true;
  active.walk(animate);
  isWalking = false;
  newcomers.walk(animate);
  newcomers.clear();
}

}  // namespace engine

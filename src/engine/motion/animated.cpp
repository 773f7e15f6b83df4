#include "engine/motion/animated.h"

#include "engine/scene/active_list.h"

namespace engine {

REGISTER(Animated)

namespace {

ActiveList<Animated> active;

}  // namespace

void Animated::onEnabled() { active.join(*this); }
void Animated::onDisabled() { active.leave(*this); }

void Animated::animateAll() {
  active.walk([](Animated& animated) { animated.animate(); });
}

}  // namespace engine

#include "core/ui/animated_panel.h"

#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

using namespace engine;

REGISTER(AnimatedPanel)

namespace {

constexpr float closingTime = 0.4f;  // seconds

}  // namespace

void AnimatedPanel::open() {
  cancel(&AnimatedPanel::closeAtOnce);
  object().setActive(true);
  object().get<CanvasGroup>()->touch = true;
  object().get<Animator>()->setTrigger("On");
}

void AnimatedPanel::close() {
  if (!object().activeInTree()) return closeAtOnce();
  if (!isOpen()) return;
  object().get<CanvasGroup>()->touch = false;
  object().get<Animator>()->setTrigger("Off");
  after(closingTime, &AnimatedPanel::closeAtOnce);
}

void AnimatedPanel::closeAtOnce() {
  cancel(&AnimatedPanel::closeAtOnce);
  object().setActive(false);
  closed();
}

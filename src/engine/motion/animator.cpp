#include "engine/motion/animator.h"

#include <algorithm>

#include "engine/scene/clock.h"

namespace engine {

namespace {

const AnimatorState* findState(const Ref<AnimatorController>& controller, std::string_view name) {
  if (controller)
    for (const AnimatorState& state : controller->states)
      if (state.name == name) return &state;
  return nullptr;
}

}  // namespace

Ref<AnimatorController> Animator::common;

void Animator::play(std::string_view state, float normalizedTime) {
  state_ = state;
  head_.restart();
  head_.time = normalizedTime * current().motion.length;
  played_ = head_.time;
}

float Animator::normalizedTime() const {
  const float length = current().motion.length;
  return length > 0 ? played_ / length : 1;
}

void Animator::rebind() {
  if (controller && !controller->initial.empty()) return play(controller->initial);
  state_.clear();
  head_.stop();
}

const Motion* Animator::clip(std::string_view name) const {
  for (const Ref<AnimatorController>& known : {controller, common}) {
    if (!known) continue;
    for (const AnimatorState& state : known->states)
      if (state.clip == name) return &state;
    if (const Motion* const state = findState(known, name)) return state;
  }
  return nullptr;
}

void Animator::onEnabled() {
  Animated::onEnabled();
  if (state_.empty()) rebind();
}

void Animator::onDisabled() {
  Animated::onDisabled();
  if (!object().activeInTree()) state_.clear();
}

void Animator::animate() {
  if (state_.empty()) return;
  const Known known = current();
  const float seconds = unscaled ? clock().realFrameTime : clock().frameTime;
  const Wrap atEnd = known.motion.wrap == Wrap::loop ? Wrap::loop : Wrap::hold;
  head_.speed = speed;
  const std::optional<float> shown = head_.advance(*this, known.asset, known.motion, atEnd, seconds);
  if (!shown) return;
  played_ = atEnd == Wrap::loop ? played_ + std::max(0.f, seconds * speed) : *shown;
  curves_.write(object(), known.motion, *shown);
}

Animator::Known Animator::current() const {
  if (const Motion* const own = findState(controller, state_)) return {*own, controller};
  if (const Motion* const shared = findState(common, state_)) return {*shared, common};
  static const Motion plain = [] {
    Motion motion;
    motion.length = plainLength;
    return motion;
  }();
  return {plain, const_cast<Animator*>(this)};
}

}  // namespace engine

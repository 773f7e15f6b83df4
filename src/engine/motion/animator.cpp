#include "engine/motion/animator.h"

#include "engine/base/text.h"
#include "engine/scene/clock.h"

namespace engine {

REGISTER(Animator)
REGISTER_ASSET(AnimatorController, "animator")

namespace {

constexpr float usualLength = 0.3f;

const Motion& plainMotion() {
  static const Motion motion = [] {
    Motion made;
    made.length = usualLength;
    return made;
  }();
  return motion;
}

bool endsWith(std::string_view name, std::string_view end) {
  return name.size() >= end.size() && sameIgnoringCase(name.substr(name.size() - end.size()), end);
}

const Motion& commonMotion(std::string_view state) {
  static Ref<AnimatorController> common;
  if (!common) common = loadBuiltin<AnimatorController>("motions");
  if (common)
    for (const AnimatorState& s : common->states)
      if (endsWith(state, s.name)) return s;
  return plainMotion();
}

}  // namespace

void Animator::play(std::string_view state, float normalizedTime) {
  state_ = state;
  head_.restart();
  head_.time = normalizedTime * current().motion.length;
  played_ = head_.time;
  settled_ = false;
}

float Animator::normalizedTime() const {
  const float length = current().motion.length;
  return length > 0 ? played_ / length : 1;
}

void Animator::rebind() {
  curves_.putBack();
  if (controller && !controller->initial.empty()) return play(controller->initial);
  state_.clear();
  head_.stop();
}

const Motion* Animator::clip(std::string_view name) const {
  if (!controller) return &plainMotion();
  for (const AnimatorState& state : controller->states)
    if (state.name == name || state.clip == name) return &state;
  return nullptr;
}

void Animator::onEnabled() {
  Animated::onEnabled();
  if (state_.empty()) rebind();
}

void Animator::onDisabled() {
  Animated::onDisabled();
  if (object().activeInTree()) return;
  state_.clear();
  curves_.putBack();
}

void Animator::animate() {
  if (state_.empty() || settled_) return;
  const Known known = current();
  const float seconds = unscaled ? gameClock().realFrameTime : gameClock().frameTime;
  const Wrap atEnd = known.motion.wrap == Wrap::loop ? Wrap::loop : Wrap::hold;
  head_.speed = speed;
  const std::optional<float> shown = head_.advance(*this, known.asset, known.motion, atEnd, seconds);
  if (!shown) return;
  played_ = atEnd == Wrap::loop ? played_ + std::max(0.f, seconds * speed) : *shown;
  curves_.write(object(), known.motion, *shown);
  settled_ = atEnd == Wrap::hold && *shown >= known.motion.length;
}

Animator::Known Animator::current() const {
  if (controller)
    for (const AnimatorState& state : controller->states)
      if (state.name == state_) return {state, controller};
  return {commonMotion(state_), const_cast<Animator*>(this)};
}

}  // namespace engine

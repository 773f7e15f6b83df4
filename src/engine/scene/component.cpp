/*
 * Connects a component to the rest of the scene: enabling goes through Lifecycle, sequences
 * through schedule, and named calls through its ClassInfo.
 */
#include "engine/scene/component.h"

#include "engine/scene/lifecycle.h"

namespace engine {

const ClassInfo& Component::classInfo() {
  static const ClassInfo info = detail::describe<Component>({});
  return info;
}

void Component::setEnabled(bool on) {
  if (enabled_ == on) return;
  enabled_ = on;
  if (alive()) Lifecycle::refresh(*this);
}

SequenceHandle Component::start(Sequence sequence) { return schedule::start(*this, std::move(sequence)); }

void Component::stopAll() { schedule::stopAll(*this); }

bool Component::call(std::string_view operation, const Argument& argument) {
  const Operation* const found = info().operation(operation);
  if (!found) return false;
  // The operation casts this void* back to the class in info(), so it needs self(), which REGISTER
  // overrides per class.
  found->call(self(), argument);
  return true;
}

}  // namespace engine

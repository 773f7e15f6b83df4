#include "engine/scene/component.h"

#include <stdexcept>

#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"

namespace engine {

namespace {

// Content can bind operations to each other in a circle, and several to one: then all end but the first.
struct Nesting {
  static constexpr int most = 64;
  static inline int depth = 0;
  static inline bool isEndless = false;

  Nesting() {
    if (depth == most) isEndless = true;
    if (isEndless) throw std::runtime_error("operations call each other without end");
    ++depth;
  }
  ~Nesting() {
    if (--depth == 0) isEndless = false;
  }
  Nesting(const Nesting&) = delete;
};

}  // namespace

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
  const Nesting nesting;
  found->call(self(), argument);
  return true;
}

}  // namespace engine

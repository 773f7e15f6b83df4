/*
 * Calls bound operations by name and logs what goes wrong, so one failing binding doesn't keep the
 * next from running.
 */
#include "engine/scene/binding.h"

#include "engine/base/log.h"

namespace engine {

void Binding::call(const Argument& value) const {
  if (!target) return logWarning("a control is bound to " + operation + " of something that is gone");
  const ClassInfo& type = target->info();
  try {
    if (!target->call(operation, argument.index() == 0 ? value : argument))
      logWarning(type.name + " has no operation " + operation);
  } catch (...) {
    logCaught(type.name + "::" + operation);
  }
}

void callAll(const Bindings& bindings, const Argument& value) {
  // Walks a copy, since an operation may change the list it was called from.
  for (const Binding& binding : Bindings(bindings)) binding.call(value);
}

}  // namespace engine

/*
 * Starts sequences on the singleton; if there is none, the returned handle is empty.
 */
#include "core/base/always_active.h"

REGISTER(AlwaysActive)

engine::SequenceHandle AlwaysActive::Run(engine::Sequence sequence) {
  const engine::Ref<AlwaysActive> owner = Instance();
  return owner ? owner->start(std::move(sequence)) : engine::SequenceHandle();
}

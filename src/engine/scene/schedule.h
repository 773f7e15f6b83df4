// Runs the sequences and delayed calls of all components, which use it by their `start`, `after` and `every`.
#pragma once

#include <functional>

#include "engine/base/event.h"
#include "engine/scene/sequence.h"

namespace engine {

class Component;

// Identifies a delayed or repeating call; 0: none.
using CallToken = std::uint64_t;

namespace schedule {

SequenceHandle start(Component& owner, Sequence sequence);
void stopAll(Component& owner);  // stops all sequences of `owner`

// In seconds of game time. A call never runs in the frame in which it was made, so that new components have had their
// first frame by then.
CallToken call(Component& owner, OperationKey key, float seconds, std::function<void()> operation);
CallToken repeat(Component& owner, OperationKey key, float first, float interval, std::function<void()> operation);
bool isPending(CallToken token);
bool isPending(const Component& owner, const OperationKey& key);
void cancel(CallToken token);
void cancel(const Component& owner, const OperationKey& key);
void cancelAll(const Component& owner);

// Steps of a frame, called by the frame loop.
void runCallsAndSequences();
void resumeAfterPhysicsStep();
void clear();  // drops all calls and stops all sequences; called when the application ends

}  // namespace schedule

}  // namespace engine

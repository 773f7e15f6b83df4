// Runs the sequences and the delayed calls of all components. Components offer this by start, after and every.
#pragma once

#include <functional>

#include "engine/base/event.h"
#include "engine/scene/sequence.h"

namespace engine {

class Component;

// Tells a delayed or repeating call; 0 is none.
using CallToken = std::uint64_t;

namespace schedule {

SequenceHandle start(Component& owner, Sequence sequence);
void stopAll(Component& owner);  // its sequences

// Game time. A call never comes in the frame in which it was made, so new components have had their first run.
CallToken call(Component& owner, OperationKey key, float seconds, std::function<void()> operation);
CallToken repeat(Component& owner, OperationKey key, float first, float interval, std::function<void()> operation);
bool isPending(CallToken token);
bool isPending(const Component& owner, const OperationKey& key);
void cancel(CallToken token);
void cancel(const Component& owner, const OperationKey& key);
void cancelAll(const Component& owner);

// The frame's steps.
void runCallsAndSequences();
void resumeAfterPhysicsStep();
void clear();

}  // namespace schedule

}  // namespace engine

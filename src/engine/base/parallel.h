// Runs work on several processor cores.
#pragma once

#include <functional>

namespace engine {

// The number of threads that work at once, including the caller's.
int workers();

// Calls work(0) to work(count - 1), in any order and several at a time, and returns when all are done. If a call
// throws, the exception is rethrown here. Only for the main thread, and not from within `work`.
void inParallel(int count, const std::function<void(int)>& work);

}  // namespace engine

// Shares work among the processors.
#pragma once

#include <functional>

namespace engine {

// How many can work at once, the caller included.
int workers();

// Calls work(0) to work(count - 1), in any order and several at a time, and returns when all are done. What one of them
// throws is thrown here. Only for the main thread, and not from within such work.
void inParallel(int count, const std::function<void(int)>& work);

}  // namespace engine

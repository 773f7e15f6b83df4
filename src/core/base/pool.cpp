/*
 * Empties the listed pools after detaching the list, so pools added meanwhile stay listed.
 */
#include "core/base/pool.h"

#include <utility>

PoolManager& PoolManager::Instance() {
  static PoolManager manager;
  return manager;
}

void PoolManager::Dispose() {
  for (IPool* const pool : std::exchange(list, {})) pool->Dispose();
}

// Counts heap allocations. Each bench is one file, so this may define the operators.
#pragma once

#include <atomic>
#include <cstdlib>
#include <new>

namespace bench {
inline std::atomic<long> allocations = 0;
}

// Not inlined, because the compiler would warn that new and delete don't match.
[[gnu::noinline]] void* operator new(std::size_t size) {
  ++bench::allocations;
  if (void* const memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

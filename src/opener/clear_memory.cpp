/*
 * Makes SDL take its memory from functions that hand it out zeroed, including what a block gains
 * when it grows.
 */
#include "opener/clear_memory.h"

#include <SDL2/SDL.h>
#include <malloc.h>

#include <cstdlib>
#include <cstring>

namespace {

void* take(std::size_t bytes) { return std::calloc(1, bytes); }

void* grow(void* place, std::size_t bytes) {
  const std::size_t before = malloc_usable_size(place);
  char* const grown = static_cast<char*>(std::realloc(place, bytes));
  const std::size_t after = malloc_usable_size(grown);
  // After a failed realloc, grown is null and its usable size 0, so nothing is written.
  if (after > before) std::memset(grown + before, 0, after - before);
  return grown;
}

}  // namespace

void clearMemory() { SDL_SetMemoryFunctions(take, std::calloc, grow, std::free); }

#include <sanitizer/asan_interface.h>

#include <array>

#include "engine/scene/sequence.h"

namespace engine {

namespace {

constexpr std::size_t grain = 128;  // bytes between two sizes of block

struct Spare {
  Spare* next;
};
std::array<Spare*, 64> spares{};  // by size, in grains; larger blocks are not kept

std::size_t grainsOf(std::size_t size) { return (size + grain - 1) / grain; }

}  // namespace

void* Sequence::promise_type::operator new(std::size_t size) {
  const std::size_t grains = grainsOf(size);
  if (grains >= spares.size() || !spares[grains]) return ::operator new(grains * grain);
  Spare* block = spares[grains];
  ASAN_UNPOISON_MEMORY_REGION(block, grains * grain);
  spares[grains] = block->next;
  return block;
}

void Sequence::promise_type::operator delete(void* memory, std::size_t size) {
  const std::size_t grains = grainsOf(size);
  if (grains >= spares.size()) return ::operator delete(memory);
  spares[grains] = new (memory) Spare{spares[grains]};
  // The sanitizer goes on reporting its use. The link stays readable, or the blocks behind it would count as leaked.
  ASAN_POISON_MEMORY_REGION(spares[grains] + 1, grains * grain - sizeof(Spare));
}

}  // namespace engine

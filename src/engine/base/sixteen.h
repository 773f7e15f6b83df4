// Sixteen numbers each of a crowd, which the processor compares at once: most of a crowd is far from any one of it. In
// functions with `target_clones` it takes fewer steps still.
#pragma once

#include <bit>
#include <cstdint>

namespace engine {

struct Sixteen {
  static constexpr std::size_t count = 16;
  using Numbers = float __attribute__((ext_vector_type(count)));

  // Notes where a comparison of two rows holds, counted from `first`, and returns the end of the notes.
  template <class Comparison>
  [[gnu::always_inline]] static int* note(const Comparison& holds, int first, int* notes) {
    using Bits = bool __attribute__((ext_vector_type(count)));
    unsigned bits = std::bit_cast<std::uint16_t>(__builtin_convertvector(holds, Bits));
    for (; bits != 0; bits &= bits - 1) *notes++ = first + std::countr_zero(bits);
    return notes;
  }
};

}  // namespace engine

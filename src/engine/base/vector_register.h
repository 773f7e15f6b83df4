// A vector register (SIMD): sixteen numbers of a crowd, which the processor compares at once, for most of a crowd is
// far from any one of it. In functions with `target_clones` it takes fewer steps still.
#pragma once

#include <bit>
#include <cstdint>

namespace engine {

struct VectorRegister {
  static constexpr std::size_t count = 16;
  using Numbers = float __attribute__((ext_vector_type(count)));

  // Notes where comparisons hold, of one row after the other. Four of them are gone through at once: how many are noted
  // of a single one the processor couldn't foresee.
  struct Notes {
    int first;  // the number of a row's first
    int* end;   // of the notes
    std::uint64_t found = 0;
    int rows = 0;

    template <class Comparison>
    [[gnu::always_inline]] void add(const Comparison& holds) {
      using Bits = bool __attribute__((ext_vector_type(count)));
      found |= std::uint64_t(std::bit_cast<std::uint16_t>(__builtin_convertvector(holds, Bits))) << rows * int(count);
      if (++rows == 4) write();
    }
    // After the last row.
    [[gnu::always_inline]] void write() {
      for (; found != 0; found &= found - 1) *end++ = first + std::countr_zero(found);
      first += rows * int(count);
      rows = 0;
    }
  };
};

}  // namespace engine

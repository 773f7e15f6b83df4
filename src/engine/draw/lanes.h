// SIMD operations on neighbouring pixels of a row. Everything is inlined into functions that are compiled for one
// instruction set each.
#pragma once

#include "engine/draw/bitmap.h"

#include <cstdint>
#include <cstring>

namespace engine {

// Instruction sets for which the loops over pixels are compiled. All produce the same pixels.
enum class LaneForm { plain, avx2, avx512 };

inline LaneForm widestLaneForm() {
  __builtin_cpu_init();
  if (__builtin_cpu_supports("avx512bw") && __builtin_cpu_supports("avx512vl")) return LaneForm::avx512;
  return __builtin_cpu_supports("avx2") ? LaneForm::avx2 : LaneForm::plain;
}
inline LaneForm laneForm = widestLaneForm();

// Part of a row of pixels, with its depths.
struct Stretch {
  Pixel* pixels;
  float* depths;
  int length;
  int room;  // pixels from here to the row's end
  float near, nearStep;
  bool writesDepth;
};

// `canPick`: whether the instruction set can permute lanes.
template <int number, bool canPick>
struct Lanes {
  static constexpr int count = number;
  using Pixels [[gnu::vector_size(4 * number)]] = Pixel;
  using Ints [[gnu::vector_size(4 * number)]] = std::int32_t;  // as a mask, -1 or 0
  using Floats [[gnu::vector_size(4 * number)]] = float;
  using Pairs [[gnu::vector_size(4 * number)]] = std::uint16_t;  // two channels of each pixel
  using Words [[gnu::vector_size(4 * number)]] = std::uint64_t;

  // Returns `first` and the numbers after it, one for each lane.
  [[gnu::always_inline]] static Ints numbersFrom(int first) {
    constexpr std::int32_t all[16] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
    return first + loaded<Ints>(all);
  }

  template <class Vector>
  [[gnu::always_inline]] static bool any(Vector values) {
    const Words words = Words(values);
    std::uint64_t together = 0;
#pragma GCC unroll 8
    for (int i = 0; i < count / 2; ++i) together |= words[i];
    return together != 0;
  }

  // Copies each value to both channels of a pair.
  [[gnu::always_inline]] static Pairs paired(Pixels value) { return Pairs(value | value << 16); }

  // Multiplies channels by factors, which are 0..256 for 0..1.
  [[gnu::always_inline]] static Pairs scaled(Pairs channels, Pairs factors) { return (channels * factors + 128) >> 8; }

  [[gnu::always_inline]] static Pairs atMost255(Pairs channels) { return channels < 255 ? channels : Pairs{} + 255; }

  struct Channels {
    Pairs blueRed, greenAlpha;
  };

  [[gnu::always_inline]] static Channels split(Pixels pixels) { return {Pairs(pixels) & 255, Pairs(pixels) >> 8}; }

  // Every channel must be within 0..255.
  [[gnu::always_inline]] static Pixels joined(const Channels& channels) {
    return Pixels(channels.blueRed | channels.greenAlpha << 8);
  }

  // Blends premultiplied pixels over opaque ones. Pixels with alpha 0 add light.
  [[gnu::always_inline]] static Pixels laidOver(Pixels below, Pixels above) {
    const Pixels alpha = above >> 24;
    const Pairs rest = paired(256 - (alpha + (alpha >> 7)));
    const Channels kept = split(below), laid = split(above);
    return joined({atMost255(laid.blueRed + scaled(kept.blueRed, rest)),
                   atMost255(laid.greenAlpha + scaled(kept.greenAlpha, rest))}) |
           0xFF000000;
  }

  template <class Vector, class Element>
  [[gnu::always_inline]] static Vector loaded(const Element* from) {
    Vector whole;
    std::memcpy(&whole, from, sizeof whole);
    return whole;
  }

  // The following functions handle the pixels of a stretch from `at` on.

  [[gnu::always_inline]] static Floats depthsAt(const Stretch& stretch, int at) {
    return stretch.near + __builtin_convertvector(numbersFrom(at), Floats) * stretch.nearStep;
  }
  [[gnu::always_inline]] static Ints inSight(const Stretch& stretch, int at) {
    return (numbersFrom(at) < stretch.length) &
           ~(depthsAt(stretch, at) < loaded<Floats>(stretch.depths, at, stretch.room));
  }
  // Draws the pixels. Those that are at least half opaque hide what lies behind them, so they write their depth.
  [[gnu::always_inline]] static void put(const Stretch& stretch, int at, Pixels laid, Ints shown) {
    const Pixels below = loaded<Pixels>(stretch.pixels, at, stretch.room);
    store(stretch.pixels, at, stretch.room, shown ? (any(~laid >> 24) ? laidOver(below, laid) : laid) : below);
    if (!stretch.writesDepth) return;
    const Floats before = loaded<Floats>(stretch.depths, at, stretch.room);
    store(stretch.depths, at, stretch.room, (shown & (Ints(laid) < 0)) ? depthsAt(stretch, at) : before);
  }

 private:
  template <class Vector, class Element>
  [[gnu::always_inline]] static Vector loaded(const Element* row, int at, int room) {
    if (at + count <= room) [[likely]]
      return loaded<Vector>(row + at);
    Vector part{};
    std::memcpy(&part, row + at, std::size_t(room - at) * sizeof *row);
    return part;
  }
  template <class Vector, class Element>
  [[gnu::always_inline]] static void store(Element* row, int at, int room, Vector values) {
    if (at + count <= room) [[likely]] {
      std::memcpy(row + at, &values, sizeof values);
      return;
    }
    const Vector part = values;
    std::memcpy(row + at, &part, std::size_t(room - at) * sizeof *row);
  }
};

}  // namespace engine

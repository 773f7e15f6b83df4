// Eight pixels of a row side by side. All of it is inlined, so that it takes on the processor's widest form within a
// function that is built for several.
#pragma once

#include "engine/draw/bitmap.h"

#include <cstdint>
#include <cstring>

namespace engine::lanes {

constexpr int count = 8;
using Pixels [[gnu::vector_size(32)]] = Pixel;
using Ints [[gnu::vector_size(32)]] = std::int32_t;  // as a mask, -1 or 0
using Floats [[gnu::vector_size(32)]] = float;
using Pairs [[gnu::vector_size(32)]] = std::uint16_t;  // two channels of each pixel
using Words [[gnu::vector_size(32)]] = std::uint64_t;

constexpr Ints numbers{0, 1, 2, 3, 4, 5, 6, 7};

template <class Vector>
[[gnu::always_inline]] inline bool any(Vector values) {
  const Words words = Words(values);
  const auto half = __builtin_shufflevector(words, words, 0, 1) | __builtin_shufflevector(words, words, 2, 3);
  return (half[0] | half[1]) != 0;
}

// The same for both channels of a pixel.
[[gnu::always_inline]] inline Pairs paired(Pixels value) { return Pairs(value | value << 16); }

// Factors are 0..256 for 0..1.
[[gnu::always_inline]] inline Pairs scaled(Pairs channels, Pairs factors) { return (channels * factors + 128) >> 8; }

[[gnu::always_inline]] inline Pairs atMost255(Pairs channels) { return channels < 255 ? channels : Pairs{} + 255; }

// 0..255 to 0..256, so that 255 stands for the whole.
template <class Alpha>
[[gnu::always_inline]] inline Alpha factorOf(Alpha alpha) {
  return alpha + (alpha >> 7);
}

struct Channels {
  Pairs blueRed, greenAlpha;
};

[[gnu::always_inline]] inline Channels split(Pixels pixels) { return {Pairs(pixels) & 255, Pairs(pixels) >> 8}; }

// Every channel must be within 0..255.
[[gnu::always_inline]] inline Pixels joined(const Channels& channels) {
  return Pixels(channels.blueRed | channels.greenAlpha << 8);
}

// Lays pixels, already multiplied by their alpha, over opaque ones. With alpha 0 they add light.
[[gnu::always_inline]] inline Pixels laidOver(Pixels below, Pixels above) {
  const Pairs rest = paired(256 - factorOf(above >> 24));
  const Channels kept = split(below), laid = split(above);
  return joined({atMost255(laid.blueRed + scaled(kept.blueRed, rest)),
                 atMost255(laid.greenAlpha + scaled(kept.greenAlpha, rest))}) |
         0xFF000000;
}

// Some pixels of a row with their depths, which are painted eight at a time, from `at` on.
struct Stretch {
  Pixel* pixels;
  float* depths;
  int length;
  int room;  // to the row's end
  float near, nearStep;
  bool writesDepth;

  [[gnu::always_inline]] Floats depthsAt(int at) const {
    return near + __builtin_convertvector(numbers + at, Floats) * nearStep;
  }
  [[gnu::always_inline]] Ints inSight(int at) const {
    return (numbers + at < length) & ~(depthsAt(at) < load<Floats>(depths, at));
  }
  // What is at least half opaque hides what lies behind it.
  [[gnu::always_inline]] void put(int at, Pixels laid, Ints shown) const {
    const Pixels below = load<Pixels>(pixels, at);
    store(pixels, at, shown ? (any(~laid >> 24) ? laidOver(below, laid) : laid) : below);
    if (writesDepth) store(depths, at, (shown & (Ints(laid) < 0)) ? depthsAt(at) : load<Floats>(depths, at));
  }

 private:
  template <class Vector, class Element>
  [[gnu::always_inline]] Vector load(const Element* row, int at) const {
    if (at + count <= room) [[likely]] {
      Vector whole;
      std::memcpy(&whole, row + at, sizeof whole);
      return whole;
    }
    Vector part{};
    std::memcpy(&part, row + at, std::size_t(room - at) * sizeof *row);
    return part;
  }
  template <class Vector, class Element>
  [[gnu::always_inline]] void store(Element* row, int at, Vector values) const {
    if (at + count <= room) [[likely]] {
      std::memcpy(row + at, &values, sizeof values);
      return;
    }
    const Vector part = values;
    std::memcpy(row + at, &part, std::size_t(room - at) * sizeof *row);
  }
};

}  // namespace engine::lanes

// The channels of two pixels side by side in one register, 16 bits each: b, g, r, a, b, g, r, a.
#pragma once

#include "engine/draw/bitmap.h"

#include <cstdint>
#include <cstring>

namespace engine {

using Lanes = std::uint16_t __attribute__((vector_size(16)));

inline Lanes widened(std::uint64_t twoPixels) {
  using Bytes = std::uint8_t __attribute__((vector_size(16)));
  using Words = std::uint64_t __attribute__((vector_size(16)));
  const Bytes bytes = Bytes(Words{twoPixels, 0});
  return Lanes(__builtin_shufflevector(bytes, Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23));
}

// Every channel must be within 0..255.
inline std::uint64_t narrowed(Lanes channels) {
  using Bytes = std::uint8_t __attribute__((vector_size(8)));
  const Bytes bytes = __builtin_convertvector(channels, Bytes);
  std::uint64_t pixels;
  std::memcpy(&pixels, &bytes, sizeof pixels);
  return pixels;
}

inline Lanes atMost255(Lanes channels) {
  using Signed = std::int16_t __attribute__((vector_size(16)));
  const Signed value = Signed(channels), limit = Signed{} + 255;
  return Lanes(value < limit ? value : limit);
}

// Factors are 0..256 for 0..1.
inline Lanes scaled(Lanes channels, Lanes factors) { return (channels * factors + std::uint16_t(128)) >> 8; }

inline Lanes everyLane(std::uint16_t value) { return Lanes{} + value; }

// 0..255 to 0..256, so that 255 stands for the whole.
inline std::uint16_t factorOf(std::uint16_t alpha) { return std::uint16_t(alpha + (alpha >> 7)); }

// Lays a pixel, already multiplied by its alpha, over an opaque one. With alpha 0 it adds light.
inline Pixel laidOver(Pixel below, Pixel above) {
  const Lanes rest = everyLane(std::uint16_t(256 - factorOf(std::uint16_t(above >> 24))));
  return Pixel(narrowed(atMost255(widened(above) + scaled(widened(below), rest)))) | 0xFF000000;
}

}  // namespace engine

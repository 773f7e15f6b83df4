#include "engine/draw/blend.h"

#include <cstring>

namespace engine {

namespace {

std::uint32_t in256ths(float share) { return std::uint32_t(std::lround(clamp01(share) * 256)); }

Pixel tinted(Pixel pixel, Tint tint) {
  return ((pixel >> 24) * tint.a & 0xFF00) << 16 | ((pixel >> 16 & 255) * tint.r & 0xFF00) << 8 |
         ((pixel >> 8 & 255) * tint.g & 0xFF00) | (pixel & 255) * tint.b >> 8;
}

// Each loop is built twice; in the processor's wider form it runs about three times as fast.
[[gnu::target_clones("default", "avx2")]] void blendPlain(Rows<Pixel> to, Rows<const Pixel> from, int width,
                                                          int height) {
  for (; height > 0; --height, to.first += to.stride, from.first += from.stride) {
    Pixel* __restrict target = to.first;
    const Pixel* __restrict source = from.first;
    for (int x = 0; x < width; ++x) target[x] = over(target[x], source[x]);
  }
}

[[gnu::target_clones("default", "avx2")]] void blendTinted(Rows<Pixel> to, Rows<const Pixel> from, int width,
                                                           int height, Tint tint) {
  for (; height > 0; --height, to.first += to.stride, from.first += from.stride) {
    Pixel* __restrict target = to.first;
    const Pixel* __restrict source = from.first;
    for (int x = 0; x < width; ++x) target[x] = over(target[x], tinted(source[x], tint));
  }
}

}  // namespace

Tint::Tint(Color color)
    : a(in256ths(color.a)),
      r(in256ths(color.r * color.a)),
      g(in256ths(color.g * color.a)),
      b(in256ths(color.b * color.a)) {}

void blend(Rows<Pixel> to, Rows<const Pixel> from, int width, int height, Tint tint) {
  if (tint == Tint())
    blendPlain(to, from, width, height);
  else
    blendTinted(to, from, width, height, tint);
}

[[gnu::target_clones("default", "avx2")]] void blendColor(Rows<Pixel> to, Pixel color, int width, int height) {
  for (; height > 0; --height, to.first += to.stride) {
    if (color >> 24 == 255)
      std::fill_n(to.first, width, color);
    else
      for (int x = 0; x < width; ++x) to.first[x] = over(to.first[x], color);
  }
}

// Letters are narrow, so this takes eight pixels at a time by name where the compiler would ask for more.
[[gnu::target_clones("default", "avx2")]] void blendCoverage(Rows<Pixel> to, Rows<const std::uint8_t> coverage,
                                                             int width, int height, Pixel color) {
  using EightBytes [[gnu::vector_size(8)]] = std::uint8_t;
  using EightShorts [[gnu::vector_size(16)]] = std::uint16_t;
  using Eight [[gnu::vector_size(32)]] = std::uint32_t;
  for (; height > 0; --height, to.first += to.stride, coverage.first += coverage.stride) {
    int x = 0;
    for (; x + 8 <= width; x += 8) {
      EightBytes bytes;
      std::memcpy(&bytes, coverage.first + x, sizeof bytes);
      Eight share = __builtin_convertvector(__builtin_convertvector(bytes, EightShorts), Eight);
      share += share >> 7;
      Eight below;
      std::memcpy(&below, to.first + x, sizeof below);
      const Eight above = ((color & 0xFF00FF) * share >> 8 & 0xFF00FF) | ((color >> 8 & 0xFF00FF) * share & 0xFF00FF00);
      const Eight rest = 256 - (above >> 24);
      below = above + (((below & 0xFF00FF) * rest >> 8 & 0xFF00FF) | ((below >> 8 & 0xFF00FF) * rest & 0xFF00FF00));
      std::memcpy(to.first + x, &below, sizeof below);
    }
    for (; x < width; ++x) {
      const std::uint32_t share = coverage.first[x];
      to.first[x] = over(to.first[x], faded(color, share + (share >> 7)));
    }
  }
}

}  // namespace engine

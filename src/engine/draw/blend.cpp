#include "engine/draw/blend.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

std::uint32_t in256ths(float share) { return std::uint32_t(std::lround(clamp01(share) * 256)); }

Pixel tinted(Pixel pixel, Tint tint) {
  return ((pixel >> 24) * tint.a & 0xFF00) << 16 | ((pixel >> 16 & 255) * tint.r & 0xFF00) << 8 |
         ((pixel >> 8 & 255) * tint.g & 0xFF00) | (pixel & 255) * tint.b >> 8;
}

// Each loop is compiled twice: the AVX2 version runs about three times as fast.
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

[[gnu::target_clones("default", "avx2")]] void blendCoverage(Rows<Pixel> to, Rows<const std::uint8_t> coverage,
                                                             int width, int height, Pixel color) {
  for (; height > 0; --height, to.first += to.stride, coverage.first += coverage.stride) {
    Pixel* __restrict target = to.first;
    const std::uint8_t* __restrict share = coverage.first;
    for (int x = 0; x < width; ++x)
      target[x] = over(target[x], faded(color, std::uint32_t(share[x] + (share[x] >> 7))));
  }
}

}  // namespace engine

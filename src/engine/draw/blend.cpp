#include "engine/draw/blend.h"

namespace engine {

namespace {

std::uint32_t in256ths(float share) { return std::uint32_t(std::lround(clamp01(share) * 256)); }

constexpr Pixel over(Pixel below, Pixel above) { return above + faded(below, 256 - (above >> 24)); }

}  // namespace

Tint::Tint(Color color)
    : a(in256ths(color.a)),
      r(in256ths(color.r * color.a)),
      g(in256ths(color.g * color.a)),
      b(in256ths(color.b * color.a)) {}

// Each loop is built twice; the processor's wider form runs about three times as fast.
[[gnu::target_clones("default", "avx2")]] void blendRow(Pixel* __restrict to, const Pixel* __restrict from, int count) {
  for (int i = 0; i < count; ++i) to[i] = over(to[i], from[i]);
}

[[gnu::target_clones("default", "avx2")]] void blendRow(Pixel* __restrict to, const Pixel* __restrict from, int count,
                                                        Tint tint) {
  for (int i = 0; i < count; ++i) {
    const Pixel p = from[i];
    const Pixel tinted = ((p >> 24) * tint.a & 0xFF00) << 16 | ((p >> 16 & 255) * tint.r & 0xFF00) << 8 |
                         ((p >> 8 & 255) * tint.g & 0xFF00) | (p & 255) * tint.b >> 8;
    to[i] = over(to[i], tinted);
  }
}

[[gnu::target_clones("default", "avx2")]] void fillRow(Pixel* to, int count, Pixel color) {
  for (int i = 0; i < count; ++i) to[i] = over(to[i], color);
}

[[gnu::target_clones("default", "avx2")]] void blendCoverage(Pixel* __restrict to,
                                                             const std::uint8_t* __restrict coverage, int count,
                                                             Pixel color) {
  for (int i = 0; i < count; ++i) to[i] = over(to[i], faded(color, coverage[i] + (coverage[i] >> 7)));
}

}  // namespace engine

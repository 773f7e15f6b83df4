// Blends blocks of pixels. Calculates with integers, so that pictures are the same on every machine.
#pragma once

#include "engine/draw/bitmap.h"

namespace engine {

// Factor for each channel, in 256ths; those of the colours are premultiplied by the alpha.
struct Tint {
  std::uint32_t a = 256, r = 256, g = 256, b = 256;

  Tint() = default;
  explicit Tint(Color color);
  bool operator==(const Tint&) const = default;
};

// Rows that lie `stride` elements apart; with 0, the same row again and again.
template <class Element>
struct Rows {
  Element* first;
  int stride;
};

void blend(Rows<Pixel> to, Rows<const Pixel> from, int width, int height, Tint tint = {});
void blendColor(Rows<Pixel> to, Pixel color, int width, int height);
// Blends `color` by coverage: 255 is the full colour, 0 leaves the pixel unchanged.
void blendCoverage(Rows<Pixel> to, Rows<const std::uint8_t> coverage, int width, int height, Pixel color);

// Multiplies all channels by `share`, in 256ths.
constexpr Pixel faded(Pixel pixel, std::uint32_t share) {
  return ((pixel & 0xFF00FF) * share >> 8 & 0xFF00FF) | ((pixel >> 8 & 0xFF00FF) * share & 0xFF00FF00);
}
constexpr Pixel over(Pixel below, Pixel above) { return above + faded(below, 256 - (above >> 24)); }

}  // namespace engine

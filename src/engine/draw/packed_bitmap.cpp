#include "engine/draw/packed_bitmap.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::ptrdiff_t shortestPlain = 4;

}  // namespace

PackedBitmap::PackedBitmap(const Bitmap& bitmap)
    : columns(bitmap.width()), rows(bitmap.height()), edition(bitmap.stamp()) {
  const std::span<const Pixel> pixels = bitmap.pixels();
  const auto add = [this](auto begin, auto end, bool isPlain) {
    if (begin == end) return;
    stretches.push_back({std::uint32_t(end - begin), isPlain});
    colors.insert(colors.end(), begin, isPlain ? begin + 1 : end);
  };
  auto added = pixels.begin();
  for (auto at = added; at != pixels.end();) {
    const auto next = std::find_if(at, pixels.end(), [color = *at](Pixel pixel) { return pixel != color; });
    if (next - at >= shortestPlain) {
      add(added, at, false);
      add(at, next, true);
      added = next;
    }
    at = next;
  }
  add(added, pixels.end(), false);
  stretches.shrink_to_fit();
  colors.shrink_to_fit();
}

Bitmap PackedBitmap::unpacked() const {
  Bitmap bitmap(columns, rows);
  auto to = bitmap.edit().begin();
  auto color = colors.begin();
  for (const Stretch stretch : stretches) {
    to = stretch.isPlain ? std::fill_n(to, stretch.length, *color) : std::copy_n(color, stretch.length, to);
    color += stretch.isPlain ? 1 : std::ptrdiff_t(stretch.length);
  }
  return bitmap;
}

}  // namespace engine

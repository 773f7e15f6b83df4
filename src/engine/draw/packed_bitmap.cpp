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

Pixel PackedBitmap::pixel(int x, int y) const {
  auto left = std::uint32_t(y * columns + x);
  const Pixel* color = colors.data();
  for (const Stretch& each : stretches) {
    if (left < each.length) return color[each.isPlain ? 0 : left];
    left -= each.length;
    color += each.isPlain ? 1 : each.length;
  }
  return 0;
}

Bitmap PackedBitmap::unpacked() const {
  Bitmap bitmap(columns, rows);
  Reader(*this).read(bitmap.edit().data(), columns * rows);
  return bitmap;
}

void PackedBitmap::Reader::read(Pixel* to, int count) {
  for (auto left = std::uint32_t(count); left > 0;) {
    const std::uint32_t length = std::min(stretch->length - taken, left);
    to = stretch->isPlain ? std::fill_n(to, length, *color) : std::copy_n(color + taken, length, to);
    left -= length;
    taken += length;
    if (taken < stretch->length) continue;
    color += stretch->isPlain ? 1 : std::ptrdiff_t(taken);
    ++stretch;
    taken = 0;
  }
}

}  // namespace engine

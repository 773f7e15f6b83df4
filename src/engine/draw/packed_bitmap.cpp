#include "engine/draw/packed_bitmap.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::ptrdiff_t shortestPlain = 4;

}  // namespace

PackedBitmap::PackedBitmap(const Bitmap& bitmap)
    : columns_(bitmap.width()), rows_(bitmap.height()), edition_(bitmap.stamp()) {
  const std::span<const Pixel> pixels = bitmap.pixels();
  if (pixels.empty()) return;
  auto packed = std::make_shared<Content>();
  const auto add = [&](auto begin, auto end, bool isPlain) {
    if (begin == end) return;
    packed->stretches.push_back({std::uint32_t(end - begin), isPlain});
    packed->colors.insert(packed->colors.end(), begin, isPlain ? begin + 1 : end);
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
  packed->stretches.shrink_to_fit();
  packed->colors.shrink_to_fit();
  content_ = std::move(packed);
}

Pixel PackedBitmap::pixel(int x, int y) const {
  if (empty()) return 0;
  auto left = std::uint32_t(y * columns_ + x);
  const Pixel* color = content_->colors.data();
  for (const Stretch& each : content_->stretches) {
    if (left < each.length) return color[each.isPlain ? 0 : left];
    left -= each.length;
    color += each.isPlain ? 1 : each.length;
  }
  return 0;
}

Bitmap PackedBitmap::unpacked() const {
  Bitmap bitmap(columns_, rows_);
  if (empty()) return bitmap;
  Pixel* to = bitmap.edit().data();
  const Pixel* color = content_->colors.data();
  for (const Stretch& each : content_->stretches) {
    to = each.isPlain ? std::fill_n(to, each.length, *color) : std::copy_n(color, each.length, to);
    color += each.isPlain ? 1 : each.length;
  }
  return bitmap;
}

}  // namespace engine

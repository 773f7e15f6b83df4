#include "engine/draw/packed_bitmap.h"

#include <algorithm>
#include <atomic>

namespace engine {

namespace {

constexpr std::ptrdiff_t shortestPlain = 4;

std::atomic<std::size_t> kept = 0;  // bytes of all; drawings are packed on several threads

}  // namespace

PackedBitmap::Content::~Content() { kept -= counted; }

void PackedBitmap::Content::count() {
  counted = stretches.size() * sizeof(Stretch) + colors.size() * sizeof(Pixel);
  kept += counted;
}

PackedBitmap::PackedBitmap(const Bitmap& bitmap)
    : columns(bitmap.width()), rows(bitmap.height()), edition(bitmap.stamp()) {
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
  packed->count();
  content = std::move(packed);
}

std::size_t PackedBitmap::bytesOfAll() { return kept; }

Pixel PackedBitmap::pixel(int x, int y) const {
  if (empty()) return 0;
  auto left = std::uint32_t(y * columns + x);
  const Pixel* color = content->colors.data();
  for (const Stretch& each : content->stretches) {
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

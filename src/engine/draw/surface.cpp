#include "engine/draw/surface.h"

namespace engine {

namespace {

constexpr float fixed = 65536;

// The x from `low` to `high` at which start + step × x stays within 0..limit.
void narrow(float start, float step, float limit, float& low, float& high) {
  if (step == 0) {
    if (start < 0 || start > limit) high = low - 1;
    return;
  }
  const float a = -start / step, b = (limit - start) / step;
  low = std::max(low, std::min(a, b));
  high = std::min(high, std::max(a, b));
}

// Between four neighbours; fractions in 256ths.
Pixel between(const Pixel* at, int stride, std::uint32_t x, std::uint32_t y) {
  const auto mix = [](Pixel a, Pixel b, std::uint32_t share) { return faded(a, 256 - share) + faded(b, share); };
  return mix(mix(at[0], at[1], x), mix(at[stride], at[stride + 1], x), y);
}

}  // namespace

void fill(const Surface& surface, PixelRect area, Pixel color) {
  const PixelRect part = area.within(surface.clip);
  if (part.empty()) return;
  for (int y = part.top; y < part.bottom; ++y) fillRow(surface.at(part.left, y), part.width(), color);
}

void put(const Surface& surface, const Bitmap& bitmap, int x, int y, Tint tint) {
  const PixelRect part = PixelRect{x, y, x + bitmap.width(), y + bitmap.height()}.within(surface.clip);
  if (part.empty()) return;
  const Pixel* from = bitmap.pixels().data() + std::ptrdiff_t(part.top - y) * bitmap.width() + (part.left - x);
  for (int row = part.top; row < part.bottom; ++row, from += bitmap.width()) {
    if (tint == Tint())
      blendRow(surface.at(part.left, row), from, part.width());
    else
      blendRow(surface.at(part.left, row), from, part.width(), tint);
  }
}

void put(const Surface& surface, const Mask& mask, int x, int y, Pixel color) {
  const PixelRect part = PixelRect{x, y, x + mask.width, y + mask.height}.within(surface.clip);
  if (part.empty()) return;
  for (int row = part.top; row < part.bottom; ++row)
    blendCoverage(surface.at(part.left, row), mask.row(row - y) + (part.left - x), part.width(), color);
}

void putLine(const Surface& surface, Vec2 from, Vec2 to, float width, Pixel color) {
  const float reach = width / 2 + 0.5f;
  const Vec2 low = glm::min(from, to) - reach, high = glm::max(from, to) + reach;
  const PixelRect part =
      PixelRect{int(std::floor(low.x)), int(std::floor(low.y)), int(std::ceil(high.x)), int(std::ceil(high.y))}.within(
          surface.clip);
  const Vec2 way = to - from;
  const float squared = std::max(lengthSquared(way), 1e-6f);
  for (int y = part.top; y < part.bottom; ++y) {
    for (int x = part.left; x < part.right; ++x) {
      const Vec2 point = Vec2(float(x) + 0.5f, float(y) + 0.5f) - from;
      const float covered = clamp01(reach - length(point - way * clamp01(dot(point, way) / squared)));
      if (covered > 0) fillRow(surface.at(x, y), 1, faded(color, std::uint32_t(covered * 256)));
    }
  }
}

void putStretched(const Surface& surface, const Bitmap& bitmap, PixelRect area, Tint tint) {
  if (area.within(surface.clip).empty()) return;
  const int left = std::min(area.width(), bitmap.width()) / 2, right = std::min(area.width(), bitmap.width()) - left;
  const int upper = std::min(area.height(), bitmap.height()) / 2;
  const int lower = std::min(area.height(), bitmap.height()) - upper;
  const PixelRect part = area.within(surface.clip);
  for (int y = part.top; y < part.bottom; ++y) {
    const int fromTop = y - area.top, fromBottom = area.bottom - y;
    const int row = fromTop < upper       ? fromTop
                    : fromBottom <= lower ? bitmap.height() - fromBottom
                                          : bitmap.height() / 2;
    const Pixel* from = bitmap.pixels().data() + std::ptrdiff_t(row) * bitmap.width();
    const auto copy = [&](int begin, int end, int source) {
      const int first = std::max(begin, part.left), last = std::min(end, part.right);
      if (first < last) blendRow(surface.at(first, y), from + source + (first - begin), last - first, tint);
    };
    copy(area.left, area.left + left, 0);
    copy(area.right - right, area.right, bitmap.width() - right);
    const int first = std::max(area.left + left, part.left), last = std::min(area.right - right, part.right);
    if (first >= last) continue;
    Pixel middle = 0;
    blendRow(&middle, from + bitmap.width() / 2, 1, tint);
    fillRow(surface.at(first, y), last - first, middle);
  }
}

void putTurned(const Surface& surface, const Bitmap& bitmap, const Placement& placement) {
  const float area = placement.area();
  if (bitmap.width() < 2 || bitmap.height() < 2 || std::abs(area) < 1e-6f) return;

  Vec2 low(placement.origin), high(placement.origin);
  for (const Vec2& corner :
       {Vec2(bitmap.width(), 0), Vec2(0, bitmap.height()), Vec2(bitmap.width(), bitmap.height())}) {
    low = glm::min(low, placement.apply(corner));
    high = glm::max(high, placement.apply(corner));
  }
  const PixelRect part =
      PixelRect{int(std::floor(low.x)), int(std::floor(low.y)), int(std::ceil(high.x)), int(std::ceil(high.y))}.within(
          surface.clip);

  // How far one pixel right and one down on the surface lead within the bitmap.
  const Vec2 right = Vec2(placement.up.y, -placement.right.y) / area;
  const Vec2 down = Vec2(-placement.up.x, placement.right.x) / area;
  const Vec2 limit(float(bitmap.width()) - 1.01f, float(bitmap.height()) - 1.01f);
  for (int y = part.top; y < part.bottom; ++y) {
    const Vec2 offset = Vec2(0.5f, float(y) + 0.5f) - placement.origin;
    const Vec2 start = right * offset.x + down * offset.y - Vec2(0.5f);
    float first = float(part.left), last = float(part.right - 1);
    narrow(start.x, right.x, limit.x, first, last);
    narrow(start.y, right.y, limit.y, first, last);
    const int begin = int(std::ceil(first)), end = int(std::floor(last)) + 1;

    Pixel* to = surface.at(0, y);
    for (int x = begin; x < end; ++x) {
      const auto u = std::max(std::int32_t((start.x + right.x * float(x)) * fixed), 0);
      const auto v = std::max(std::int32_t((start.y + right.y * float(x)) * fixed), 0);
      const Pixel* at = bitmap.pixels().data() + std::ptrdiff_t(v >> 16) * bitmap.width() + (u >> 16);
      const Pixel pixel = between(at, bitmap.width(), u >> 8 & 255, v >> 8 & 255);
      to[x] = pixel + faded(to[x], 256 - (pixel >> 24));
    }
  }
}

}  // namespace engine

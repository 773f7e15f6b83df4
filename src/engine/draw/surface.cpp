#include "engine/draw/surface.h"

namespace engine {

namespace {

// Narrows `low`..`high` to the x at which start + step × x stays within 0..limit.
void narrow(float start, float step, float limit, float& low, float& high) {
  if (step == 0) {
    if (start < 0 || start > limit) high = low - 1;
    return;
  }
  const float a = -start / step, b = (limit - start) / step;
  low = std::max(low, std::min(a, b));
  high = std::min(high, std::max(a, b));
}

// A position in a bitmap, in pixels, as 16.16 fixed point.
struct FixedPlace {
  std::int32_t x, y;
};

// Reads a row of pixels from a bitmap, interpolated between its pixels. Positions are clamped, because rounding can
// lead beyond the last.
[[gnu::target_clones("default", "avx2")]] void sampleRow(const Pixel* __restrict from, int stride, FixedPlace first,
                                                         FixedPlace step, FixedPlace last, int count,
                                                         Pixel* __restrict to) {
  for (int i = 0; i < count; ++i) {
    const std::int32_t x = std::clamp(first.x + step.x * i, 0, last.x), y = std::clamp(first.y + step.y * i, 0, last.y);
    const int at = (y >> 16) * stride + (x >> 16);
    const std::uint32_t right = std::uint32_t(x) >> 8 & 255, lower = std::uint32_t(y) >> 8 & 255;
    const auto mix = [](Pixel a, Pixel b, std::uint32_t share) { return faded(a, 256 - share) + faded(b, share); };
    to[i] = mix(mix(from[at], from[at + 1], right), mix(from[at + stride], from[at + stride + 1], right), lower);
  }
}

FixedPlace fixed(Vec2 place) {
  const auto part = [](float value) { return std::int32_t(std::clamp(value, -32767.f, 32767.f) * 65536); };
  return {part(place.x), part(place.y)};
}

}  // namespace

void fill(const Surface& surface, PixelRect area, Pixel color) {
  const PixelRect part = area.within(surface.clip);
  if (!part.empty()) blendColor(surface.at(part.left, part.top), color, part.width(), part.height());
}

void put(const Surface& surface, const Bitmap& bitmap, int x, int y, Tint tint) {
  const PixelRect part = PixelRect{x, y, x + bitmap.width(), y + bitmap.height()}.within(surface.clip);
  if (part.empty()) return;
  const Pixel* from = bitmap.pixels().data() + (part.top - y) * bitmap.width() + (part.left - x);
  blend(surface.at(part.left, part.top), {from, bitmap.width()}, part.width(), part.height(), tint);
}

void put(const Surface& surface, const Mask& mask, int x, int y, Pixel color) {
  const PixelRect part = PixelRect{x, y, x + mask.width, y + mask.height}.within(surface.clip);
  if (part.empty()) return;
  blendCoverage(surface.at(part.left, part.top), {mask.row(part.top - y) + (part.left - x), mask.width}, part.width(),
                part.height(), color);
}

void putLine(const Surface& surface, Vec2 from, Vec2 to, float width, Pixel color) {
  const float reach = width / 2 + 0.5f;
  const Vec2 low = glm::min(from, to) - reach, high = glm::max(from, to) + reach;
  const PixelRect part = PixelRect::round(low, high).within(surface.clip);
  const Vec2 way = to - from;
  const float squared = std::max(lengthSquared(way), 1e-6f);
  // Half of the pixels that the line can cover in a row; a level line fills whole rows.
  const float half = std::min(reach * std::sqrt(squared) / std::max(std::abs(way.y), 1e-3f), high.x - low.x);
  for (int y = part.top; y < part.bottom; ++y) {
    const float share = std::abs(way.y) < 1e-3f ? 0.5f : (float(y) + 0.5f - from.y) / way.y;
    const float middle = from.x + way.x * clamp01(share);
    const auto column = [&part](float x) { return int(std::fmin(std::fmax(x, float(part.left)), float(part.right))); };
    const int first = column(middle - half - 1), last = column(middle + half + 2);
    for (int x = first; x < last; ++x) {
      const Vec2 point = Vec2(float(x) + 0.5f, float(y) + 0.5f) - from;
      const float covered = clamp01(reach - length(point - way * clamp01(dot(point, way) / squared)));
      Pixel& pixel = *surface.at(x, y).first;
      pixel = over(pixel, faded(color, std::uint32_t(covered * 256)));
    }
  }
}

void putStretched(const Surface& surface, const Bitmap& bitmap, PixelRect area, Tint tint) {
  const int width = std::min(area.width(), bitmap.width()), height = std::min(area.height(), bitmap.height());
  const std::array columns{area.left, area.left + width / 2, area.right - (width - width / 2), area.right};
  const std::array rows{area.top, area.top + height / 2, area.bottom - (height - height / 2), area.bottom};
  const std::array fromX{0, bitmap.width() / 2, bitmap.width() - (width - width / 2)};
  const std::array fromY{0, bitmap.height() / 2, bitmap.height() - (height - height / 2)};

  for (std::size_t row = 0; row < 3; ++row) {
    for (std::size_t column = 0; column < 3; ++column) {
      const PixelRect part =
          PixelRect{columns[column], rows[row], columns[column + 1], rows[row + 1]}.within(surface.clip);
      if (part.empty()) continue;
      const int skippedX = column == 1 ? 0 : part.left - columns[column],
                skippedY = row == 1 ? 0 : part.top - rows[row];
      const Pixel* from = bitmap.pixels().data() + (fromY[row] + skippedY) * bitmap.width() + fromX[column] + skippedX;
      const int stride = row == 1 ? 0 : bitmap.width();
      if (column != 1) {
        blend(surface.at(part.left, part.top), {from, stride}, part.width(), part.height(), tint);
        continue;
      }
      const int alike = row == 1 ? part.height() : 1;
      for (int y = part.top; y < part.bottom; y += alike, from += stride) {
        Pixel color = 0;
        blend({&color, 0}, {from, 0}, 1, 1, tint);
        blendColor(surface.at(part.left, y), color, part.width(), alike);
      }
    }
  }
}

void putTurned(const Surface& surface, const Bitmap& bitmap, const Placement& placement, Tint tint) {
  const float area = placement.area();
  if (bitmap.width() < 2 || bitmap.height() < 2 || std::abs(area) < 1e-6f) return;

  Vec2 low(placement.origin), high(placement.origin);
  for (const Vec2& corner :
       {Vec2(bitmap.width(), 0), Vec2(0, bitmap.height()), Vec2(bitmap.width(), bitmap.height())}) {
    low = glm::min(low, placement.apply(corner));
    high = glm::max(high, placement.apply(corner));
  }
  const PixelRect part = PixelRect::round(low, high).within(surface.clip);
  if (part.empty()) return;

  // How far one pixel right and one down on the surface lead within the bitmap.
  const Vec2 right = Vec2(placement.up.y, -placement.right.y) / area;
  const Vec2 down = Vec2(-placement.up.x, placement.right.x) / area;
  const Vec2 limit(float(bitmap.width()) - 1.01f, float(bitmap.height()) - 1.01f);
  std::vector<Pixel> row(std::size_t(part.width()));
  for (int y = part.top; y < part.bottom; ++y) {
    const Vec2 offset = Vec2(0.5f, float(y) + 0.5f) - placement.origin;
    const Vec2 start = right * offset.x + down * offset.y - Vec2(0.5f);
    float first = float(part.left), last = float(part.right - 1);
    narrow(start.x, right.x, limit.x, first, last);
    narrow(start.y, right.y, limit.y, first, last);
    if (!(first <= last)) continue;  // the row misses the bitmap, perhaps by more pixels than an int can count
    const int begin = int(std::ceil(first)), count = int(std::floor(last)) + 1 - begin;
    if (count <= 0) continue;
    sampleRow(bitmap.pixels().data(), bitmap.width(), fixed(start + right * float(begin)), fixed(right), fixed(limit),
              count, row.data());
    blend(surface.at(begin, y), {row.data(), 0}, count, 1, tint);
  }
}

}  // namespace engine

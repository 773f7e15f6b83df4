#include "engine/draw/shapes.h"

#include "engine/draw/blend.h"
#include "engine/draw/bounded_cache.h"

namespace engine {

namespace {

constexpr std::size_t shapeBytes = 8 << 20;

// An upright box with round corners.
struct RoundBox {
  float left, top, right, bottom, radius;

  RoundBox inset(float by) const { return {left + by, top + by, right - by, bottom - by, std::max(radius - by, 0.f)}; }

  // Distance to the edge, negative inside.
  float distance(Vec2 point) const {
    const Vec2 half((right - left) / 2, (bottom - top) / 2);
    const Vec2 outside = glm::abs(point - Vec2(left, top) - half) - half + radius;
    return length(glm::max(outside, Vec2(0))) + std::min(std::max(outside.x, outside.y), 0.f) - radius;
  }
  float coverage(Vec2 point) const { return clamp01(0.5f - distance(point)); }
};

Bitmap drawPanel(const PanelShape& shape) {
  const int margin = shape.shadowSize;
  const int corner = shape.radius + 1 + margin;
  Bitmap bitmap(2 * corner + 1, 2 * (corner + shape.edgeHeight) + 1);
  const RoundBox whole{float(margin), float(margin), float(bitmap.width() - margin), float(bitmap.height() - margin),
                       float(shape.radius)};
  RoundBox face = whole;
  face.bottom -= float(shape.edgeHeight);
  const RoundBox inner = face.inset(float(shape.lineWidth) / 4);
  // Light comes from above: the shadow lies lower and fades outward.
  RoundBox shade = whole.inset(float(margin) / 4);
  shade.top += float(margin) / 2;
  shade.bottom += float(margin) / 2;

  Pixel* to = bitmap.edit().data();
  for (int y = 0; y < bitmap.height(); ++y) {
    for (int x = 0; x < bitmap.width(); ++x, ++to) {
      const Vec2 point(float(x) + 0.5f, float(y) + 0.5f);
      const auto share = [](float part) { return std::uint32_t(std::lround(clamp01(part) * 256)); };
      const float filled = inner.coverage(point), faced = face.coverage(point), covered = whole.coverage(point);
      const Pixel panel = faded(shape.fill, share(filled)) + faded(shape.line, share(faced - filled)) +
                          faded(shape.edge, share(covered - faced));
      Pixel below = 0;
      if (margin > 0) {
        const float depth = clamp01(0.5f - shade.distance(point) / float(margin));
        below = faded(shape.shadow, share(depth * depth));
      }
      *to = panel + faded(below, 256 - (panel >> 24));
    }
  }
  return bitmap;
}

Mask drawDisc(int width, int height) {
  Mask mask(width, height);
  const Vec2 radii(float(width) / 2, float(height) / 2);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // Approximate distance to the rim: the value of the ellipse's equation, divided by its slope there.
      const Vec2 scaled = (Vec2(float(x) + 0.5f, float(y) + 0.5f) - radii) / radii;
      const float slope = 2 * length(scaled / radii);
      const float covered = slope == 0 ? 1.f : clamp01(0.5f - (lengthSquared(scaled) - 1) / slope);
      mask.row(y)[x] = std::uint8_t(std::lround(covered * 255));
    }
  }
  return mask;
}

// Clears the pixels outside a sector. A pixel is inside if it lies clockwise of `first` and counter-clockwise of `last`
// (`both`, for up to half a turn), or if one of the two holds (for more).
[[gnu::target_clones("default", "avx2")]] void cutSector(Pixel* __restrict pixels, int width, int height, Vec2 center,
                                                         Vec2 first, Vec2 last, bool both) {
  for (int row = 0; row < height; ++row, pixels += width) {
    const float y = float(row) + 0.5f - center.y;
    for (int column = 0; column < width; ++column) {
      const float x = float(column) + 0.5f - center.x;
      const float fromFirst = first.x * y - first.y * x, fromLast = last.y * x - last.x * y;
      const float inside = both ? std::min(fromFirst, fromLast) : std::max(fromFirst, fromLast);
      pixels[column] = faded(pixels[column], std::uint32_t(int(std::clamp(inside + 0.5f, 0.f, 1.f) * 256)));
    }
  }
}

struct DiscSize {
  int width, height;
  bool operator==(const DiscSize&) const = default;
};

}  // namespace

const Bitmap& panelBitmap(const PanelShape& shape) {
  static BoundedCache<PanelShape, Bitmap> panels(shapeBytes);
  return panels.get(shape, [&] { return drawPanel(shape); }, [](const Bitmap& b) { return b.pixels().size_bytes(); });
}

const Mask& discMask(int width, int height) {
  static BoundedCache<DiscSize, Mask> discs(shapeBytes);
  return discs.get(
      {width, height}, [&] { return drawDisc(width, height); }, [](const Mask& mask) { return mask.coverage.size(); });
}

void keepSector(Bitmap& bitmap, Vec2 center, float begin, float sweep) {
  if (sweep >= 360) return;
  const auto direction = [](float degrees) {
    return Vec2(std::sin(degrees * pi / 180), -std::cos(degrees * pi / 180));
  };
  const Vec2 first = direction(begin), last = direction(begin + sweep);
  cutSector(bitmap.edit().data(), bitmap.width(), bitmap.height(), center, first, last, sweep <= 180);
}

}  // namespace engine

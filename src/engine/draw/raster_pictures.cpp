// Pictures laid on planes.
#include <algorithm>
#include <cmath>
#include <cstring>
#include <optional>

#include "engine/draw/lanes.h"
#include "engine/draw/raster.h"

namespace engine {

namespace {

// Within perspective, picture positions are exact every so many pixels and run straight between.
constexpr int exactEvery = 16;

// A position within a level, counted in pixels from its clear edge, with 16 binary places.
struct Place {
  std::int32_t column = 0, row = 0;
};

struct LaneInk {
  Lanes multiply, add;
};

// Some pixels of a row over which the picture runs straight.
struct Run {
  Pixel* pixels;
  float* depths;
  int count;
  Place place, step;
  float near, nearStep;
};

Lanes factors(Vec4 ink) {
  const Vec4 value = glm::clamp(ink, 0.f, 1.f) * 256.f + 0.5f;
  const auto b = std::uint16_t(value.b), g = std::uint16_t(value.g), r = std::uint16_t(value.r),
             a = std::uint16_t(value.a);
  return Lanes{b, g, r, a, b, g, r, a};
}

// The mix of the four pixels around a place; false where all are clear.
inline bool sample(const CardPicture::Level& level, Place place, Lanes& result) {
  const Pixel* pixels = level.pixels.data() + (place.row >> 16) * level.stride + (place.column >> 16);
  std::uint64_t upper, lower;
  std::memcpy(&upper, pixels, sizeof upper);
  std::memcpy(&lower, pixels + level.stride, sizeof lower);
  if ((upper | lower) == 0) return false;
  const auto right = std::uint16_t(place.column >> 8 & 255), down = std::uint16_t(place.row >> 8 & 255);
  const Lanes columns = (widened(upper) * std::uint16_t(256 - down) + widened(lower) * down + std::uint16_t(128)) >> 8;
  const auto left = std::uint16_t(256 - right);
  const Lanes sides = columns * Lanes{left, left, left, left, right, right, right, right};
  result = (sides + __builtin_shufflevector(sides, sides, 4, 5, 6, 7, 0, 1, 2, 3) + std::uint16_t(128)) >> 8;
  return true;
}

template <bool plain>
void layRun(const Run& run, const CardPicture::Level& level, const LaneInk& ink, Depth depth) {
  Place place = run.place;
  for (int i = 0; i < run.count; ++i, place.column += run.step.column, place.row += run.step.row) {
    const float near = run.near + float(i) * run.nearStep;
    Lanes channels;
    if (near < run.depths[i] || !sample(level, place, channels)) continue;
    if constexpr (!plain) {
      const Lanes alpha = __builtin_shufflevector(channels, channels, 3, 3, 3, 3, 7, 7, 7, 7);
      channels = scaled(channels, ink.multiply) + scaled(alpha, ink.add);
    }
    run.pixels[i] = laidOver(run.pixels[i], channels);
    if (depth == Depth::write && channels[3] >= 128) run.depths[i] = near;
  }
}

}  // namespace

void Raster::lay(const CardPicture& picture, const ScreenPlane& plane, Rect part, const PictureInk& ink, Depth depth) {
  const std::optional<PlaneSlopes> slopes = PlaneSlopes::of(plane);
  if (!slopes) return;
  const auto& [across, up, whole, near] = *slopes;

  const auto outline = [&](Vec2 low, Vec2 high) {
    Outline corners;
    for (Vec2 at : {low, Vec2(high.x, low.y), high, Vec2(low.x, high.y)}) corners.add({plane.at(at), Ink(0)});
    return clip(corners);
  };
  Vec2 low{part.x, part.y}, high{part.right(), part.top()};
  const Outline inSight = outline(low, high);
  if (inSight.count < 3) return;

  Vec2 middle{0};
  for (std::size_t i = 0; i < inSight.count; ++i) middle += Vec2(inSight.points[i].at) / float(inSight.count);
  const float distance = 1 / whole.at(middle);
  const Vec2 place = Vec2(across.at(middle), up.at(middle)) * distance;
  const Vec2 size{picture.width(), picture.height()};
  const Vec2 perColumn = (Vec2(across.dx, up.dx) - place * whole.dx) * distance * size;
  const Vec2 perRow = (Vec2(across.dy, up.dy) - place * whole.dy) * distance * size;
  const CardPicture::Level& level = picture.levelFor(std::sqrt(length(perColumn) * length(perRow)));

  // Where the picture isn't cut, its clear edge belongs to it.
  const Vec2 edge = 1.f / Vec2(level.width, level.height);
  for (int side : {0, 1}) {
    if (low[side] <= 0) low[side] = -edge[side];
    if (high[side] >= 1) high[side] = 1 + edge[side];
  }
  const Range rows = trace(outline(low, high));

  const auto placeAt = [&](int x, int y) {
    const Vec2 pixel{float(x) + 0.5f, float(y) + 0.5f};
    const float there = 1 / whole.at(pixel);
    const float columnThere = across.at(pixel) * there * level.width + 0.5f;
    const float rowThere = (1 - up.at(pixel) * there) * level.height + 0.5f;
    return Place{std::int32_t(std::clamp(columnThere, 0.f, float(level.columns) + 0.99f) * 65536),
                 std::int32_t(std::clamp(rowThere, 0.f, float(level.rows) + 0.99f) * 65536)};
  };
  const LaneInk laneInk{factors(ink.multiply), factors(Vec4(ink.add, 0))};
  const auto layPixels = ink == PictureInk{} ? layRun<true> : layRun<false>;
  // Along a row of an upright card w hardly changes.
  const bool even = std::abs(whole.dx) * float(width_) < whole.at(middle) * 1e-3f;
  for (int y = rows.begin; y < rows.end; ++y) {
    const auto [begin, end] = spans_[std::size_t(y)];
    const int most = even ? end - begin : exactEvery;
    for (int x = begin; x < end; x += most) {
      const int count = std::min(most, end - x), steps = std::max(count - 1, 1);
      const Place first = placeAt(x, y), last = placeAt(x + count - 1, y);
      const Place step{(last.column - first.column) / steps, (last.row - first.row) / steps};
      layPixels(
          {pixels(y) + x, depths(y) + x, count, first, step, near.at({float(x) + 0.5f, float(y) + 0.5f}), near.dx},
          level, laneInk, depth);
    }
  }
}

}  // namespace engine

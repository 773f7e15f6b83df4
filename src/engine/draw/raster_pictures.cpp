// Pictures laid on planes.
#include "engine/draw/blend.h"
#include "engine/draw/lanes.h"
#include "engine/draw/raster.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>
#include <optional>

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
  int eaten = 0;  // of 256
  Pixel rim = 0;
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

// Factors for every share of a neighbour, in 256ths.
struct Shares {
  std::array<Lanes, 257> all;    // the share itself, for both pixels
  std::array<Lanes, 256> sides;  // the rest for the left pixel, the share for the right one

  Shares() {
    for (std::size_t i = 0; i < all.size(); ++i) all[i] = everyLane(std::uint16_t(i));
    for (std::size_t i = 0; i < sides.size(); ++i)
      sides[i] = __builtin_shufflevector(all[256 - i], all[i], 0, 1, 2, 3, 8, 9, 10, 11);
  }
};
const Shares shares;

// The mix of the four pixels around a place.
inline Lanes mixedAt(const CardPicture::Level& level, Place place) {
  const Pixel* pixels = &level.pixels[std::size_t((place.row >> 16) * level.stride + (place.column >> 16))];
  std::uint64_t upper, lower;
  std::memcpy(&upper, pixels, sizeof upper);
  std::memcpy(&lower, pixels + level.stride, sizeof lower);
  const auto right = std::size_t(place.column >> 8 & 255), down = std::size_t(place.row >> 8 & 255);
  const Lanes columns =
      (widened(upper) * shares.all[256 - down] + widened(lower) * shares.all[down] + std::uint16_t(128)) >> 8;
  const Lanes sides = columns * shares.sides[right];
  return (sides + __builtin_shufflevector(sides, sides, 4, 5, 6, 7, 0, 1, 2, 3) + std::uint16_t(128)) >> 8;
}

template <bool unchanged>
Pixel inked(Lanes channels, const LaneInk& ink) {
  if constexpr (unchanged) return Pixel(narrowed(channels));
  const Lanes alpha = __builtin_shufflevector(channels, channels, 3, 3, 3, 3, 7, 7, 7, 7);
  return Pixel(narrowed(atMost255(scaled(channels, ink.multiply) + scaled(alpha, ink.add))));
}

// How many steps, this one included, a position stays in front of an edge on either side.
int stepsWithin(std::int32_t position, std::int32_t step, int low, int high) {
  if (step == 0) return std::numeric_limits<int>::max();
  return (step > 0 ? ((high << 16) - 1 - position) / step : (position - (low << 16)) / -step) + 1;
}

// Eight pixels at a time, for the wide plain parts of scenery; returns how many it has done.
[[gnu::target_clones("default", "avx2")]] int cover(Pixel* pixels, float* depths, int count, Pixel laid, float near,
                                                    float nearStep) {
  using Pixels [[gnu::vector_size(32)]] = Pixel;
  using Depths [[gnu::vector_size(32)]] = float;
  int done = 0;
  for (; done + 8 <= count; done += 8) {
    const Depths here = near + (Depths{0, 1, 2, 3, 4, 5, 6, 7} + float(done)) * nearStep;
    Pixels colors;
    Depths there;
    std::memcpy(&colors, pixels + done, sizeof colors);
    std::memcpy(&there, depths + done, sizeof there);
    const auto hidden = here < there;
    colors = hidden ? colors : Pixels{} + laid;
    there = hidden ? there : here;
    std::memcpy(pixels + done, &colors, sizeof colors);
    std::memcpy(depths + done, &there, sizeof there);
  }
  return done;
}

inline void put(Pixel* pixels, float* depths, int count, Pixel laid, float near, float nearStep, Depth depth) {
  const Pixel alpha = laid >> 24;
  const bool isWall = count >= 8 && alpha == 255 && depth == Depth::write;
  int i = isWall ? cover(pixels, depths, count, laid, near, nearStep) : 0;
  for (near += float(i) * nearStep; i < count; ++i, near += nearStep) {
    if (near < depths[i]) continue;
    pixels[i] = alpha == 255 ? laid : laidOver(pixels[i], laid);
    if (depth == Depth::write && alpha >= 128) depths[i] = near;
  }
}

template <bool unchanged>
void layRun(const Run& run, const CardPicture::Level& level, const LaneInk& ink, Depth depth) {
  Place place = run.place;
  Pixel known = 0, inkedKnown = 0;
  for (int i = 0, count = 1; i < run.count; i += count) {
    const int column = place.column >> 16, row = place.row >> 16;
    const std::ptrdiff_t at = std::ptrdiff_t(row) * level.stride + column;
    const float near = run.near + float(i) * run.nearStep;
    const CardPicture::Level::Plain plain = level.plain[std::size_t(at)];
    if (plain.right > 0) {
      // Most of a paper figure is plain colour, which is inked once and needs no mixing.
      count = run.count - i;
      count =
          std::min(count, stepsWithin(place.column, run.step.column, column + 1 - plain.left, column + plain.right));
      count = std::min(count, stepsWithin(place.row, run.step.row, row, row + 1));
      const Pixel color = level.pixels[std::size_t(at)];
      if (color != known) inkedKnown = inked<unchanged>(widened(color), ink);
      known = color;
      if (inkedKnown != 0) put(run.pixels + i, run.depths + i, count, inkedKnown, near, run.nearStep, depth);
    } else {
      count = 1;
      if (near >= run.depths[i])
        put(run.pixels + i, run.depths + i, 1, inked<unchanged>(mixedAt(level, place), ink), near, 0, depth);
    }
    place.column += count * run.step.column;
    place.row += count * run.step.row;
  }
}

// Ragged holes: the picture is gone wherever the value is below the part that is eaten, of 256.
struct Holes {
  static constexpr int size = 128;
  std::array<std::uint8_t, size * size> values;

  Holes() {
    std::array<float, size * size> heights;
    for (int i = 0; i < size * size; ++i) {
      const Vec2 p = Vec2(i % size, i / size) * (2 * pi / size);
      heights[std::size_t(i)] = std::sin(3 * p.x + 2 * std::sin(p.y)) + std::sin(4 * p.y + 2 * std::sin(2 * p.x)) +
                                std::sin(7 * p.x - 5 * p.y) * 0.4f + std::sin(11 * p.x + 9 * p.y) * 0.2f;
    }
    // By rank, so that every value is as frequent as any other.
    std::array<float, size* size> sorted = heights;
    std::ranges::sort(sorted);
    for (std::size_t i = 0; i < heights.size(); ++i)
      values[i] = std::uint8_t((std::ranges::lower_bound(sorted, heights[i]) - sorted.begin()) * 256 / (size * size));
  }
};

void layEatenRun(const Run& run, const CardPicture::Level& level, const LaneInk& ink, Depth depth) {
  static const Holes holes;
  constexpr int rimWidth = 24;
  const float toHoles = Holes::size / level.width / 65536;
  Place place = run.place;
  for (int i = 0; i < run.count; ++i, place.column += run.step.column, place.row += run.step.row) {
    const int column = int(float(place.column) * toHoles) % Holes::size,
              row = int(float(place.row) * toHoles) % Holes::size;
    const int value = holes.values[std::size_t(row * Holes::size + column)];
    const int beyond = value - ink.eaten;
    if (beyond < 0) continue;
    Pixel laid = inked<false>(mixedAt(level, place), ink);
    if (beyond < rimWidth) laid = faded(ink.rim, factorOf(std::uint16_t(laid >> 24)));
    // The edge of a hole is smooth.
    laid = faded(laid, std::uint32_t(std::min(beyond * 32, 256)));
    if (laid != 0) put(run.pixels + i, run.depths + i, 1, laid, run.near + float(i) * run.nearStep, 0, depth);
  }
}

}  // namespace

void Raster::lay(const CardPicture& picture, const ScreenPlane& plane, Rect part, const PictureInk& ink, Depth depth) {
  const std::optional<PlaneSlopes> slopes = PlaneSlopes::of(plane);
  if (!slopes) return;
  const auto& [across, up, whole, near] = *slopes;

  Outline outline;
  const auto partInSight = [&](Vec2 from, Vec2 to) {
    outline.count = 0;
    for (Vec2 at : {from, Vec2(to.x, from.y), to, Vec2(from.x, to.y)}) outline.add({plane.at(at), Ink(0)});
    return clip(outline);
  };
  Vec2 low{part.x, part.y}, high{part.right(), part.top()}, middle{0};
  const std::span<const InkedPoint> corners = partInSight(low, high);
  if (corners.empty()) return;
  for (const InkedPoint& corner : corners) middle += Vec2(corner.at) / float(corners.size());

  const float distance = 1 / whole.at(middle);
  const Vec2 place = Vec2(across.at(middle), up.at(middle)) * distance;
  const Vec2 size{picture.width(), picture.height()};
  const Vec2 perColumn = (Vec2(across.dx, up.dx) - place * whole.dx) * distance * size;
  const Vec2 perRow = (Vec2(across.dy, up.dy) - place * whole.dy) * distance * size;
  const CardPicture::Level& level = picture.levelFor(std::sqrt(length(perColumn) * length(perRow)));

  // Where the picture isn't cut, it fades out up to the middle of its clear edge.
  const Vec2 edge = 0.5f / Vec2(level.width, level.height);
  for (int side : {0, 1}) {
    if (low[side] <= 0) low[side] = -edge[side];
    if (high[side] >= 1) high[side] = 1 + edge[side];
  }
  const Range rows = trace(partInSight(low, high));

  const auto placeAt = [&](int x, int y) {
    const Vec2 pixel{float(x) + 0.5f, float(y) + 0.5f};
    const float there = 1 / whole.at(pixel);
    const float columnThere = across.at(pixel) * there * level.width + 0.5f;
    const float rowThere = (1 - up.at(pixel) * there) * level.height + 0.5f;
    return Place{std::int32_t(std::clamp(columnThere, 0.f, float(level.columns) + 0.99f) * 65536),
                 std::int32_t(std::clamp(rowThere, 0.f, float(level.rows) + 0.99f) * 65536)};
  };
  const LaneInk laneInk{factors(ink.multiply), factors(Vec4(ink.add, 0)), int(ink.eaten * 256), toPixel(ink.rim)};
  const auto layPixels = ink.eaten > 0 ? layEatenRun : ink.isNone() ? layRun<true> : layRun<false>;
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

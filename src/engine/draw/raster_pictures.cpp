// Part of the rasteriser: draws pictures on planes, such as cards and paper figures.
#include "engine/draw/lanes.h"
#include "engine/draw/raster_strip.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>
#include <optional>

namespace engine {

namespace {

// In perspective, picture positions are only computed every few pixels of a row and interpolated between. `shortestRun`
// is the least distance; larger ones are chosen so that positions are wrong by at most `mostAstray` pixels.
constexpr float shortestRun = 16, mostAstray = 0.1f;

// A position within a level, in pixels from its transparent edge, as 16.16 fixed point.
struct Place {
  std::int32_t column = 0, row = 0;
};

// A `PictureInk`, prepared for handling the channels in pairs.
struct LaneInk {
  struct Factors {
    std::uint32_t blueRed, greenAlpha;
  } multiply, add;
  bool isNone;
};

// Pixels of a row over which the picture position is interpolated linearly.
struct Run {
  Stretch stretch;
  Place place, step;

  Place placeAt(int pixel) const { return {place.column + pixel * step.column, place.row + pixel * step.row}; }
};

LaneInk::Factors factors(Vec4 ink) {
  const glm::uvec4 value(glm::clamp(ink, 0.f, 1.f) * 256.f + 0.5f);
  return {value.b | value.r << 16, value.g | value.a << 16};
}

// Movement along one axis of the picture from pixel to pixel.
struct Walk {
  static Walk by(std::int32_t step) { return {step > 0, 1 / std::max(std::abs(float(step)), 1e-3f)}; }

  // Returns for how many steps, this one included, a position stays between `low` and `high`.
  float stepsWithin(std::int32_t position, int low, int high) const {
    return float(isForward ? (high << 16) - 1 - position : position - (low << 16)) * perUnit + 1;
  }

  bool isForward;
  float perUnit;
};

template <int number, bool canPick>
struct PictureLanes : Lanes<number, canPick> {
  using Base = Lanes<number, canPick>;
  using Base::count;
  using typename Base::Channels, typename Base::Ints, typename Base::Pairs, typename Base::Pixels, typename Base::Words;

  // Draws a run. Most of a paper figure is plain colour, for which the ink is applied once and nothing is interpolated.
  [[gnu::always_inline]] static void lay(Run run, const CardPicture::Level& level, const LaneInk& ink) {
    const Walk across = Walk::by(run.step.column), down = Walk::by(run.step.row);
    for (int at = 0; at < run.stretch.length;) {
      const Place place = run.placeAt(at);
      const int column = place.column >> 16, row = place.row >> 16, rest = run.stretch.length - at;
      const auto offset = std::size_t(row * level.stride + column);
      const CardPicture::Level::Plain plain = level.plain[offset];
      // Loads the next rows ahead: the processor can't predict from the leaps along this row that they will be needed.
      const std::size_t below = std::min(offset + 3 * std::size_t(level.stride), level.plain.size() - 1);
      __builtin_prefetch(level.plain.data() + below);
      __builtin_prefetch(level.pixels.data() + below);
      int alike = 0;
      if (plain.right > 0) {
        const float steps = std::min(across.stepsWithin(place.column, column + 1 - plain.left, column + plain.right),
                                     down.stepsWithin(place.row, row, row + 1));
        alike = steps >= float(rest) ? rest : int(steps) / count * count;
        if (alike == 0 && run.step.row != 0 && isPlain(run, at, level)) alike = std::min(count, rest);
      }
      if (alike > 0)
        layPlain(run.stretch, at, at + alike, level.pixels[offset], ink);
      else
        layMixed(run, at, level, ink);
      at += std::max(alike, count);
    }
  }

 private:
  static int lastOf(const Run& run, int at) { return std::min(at + count, run.stretch.length) - 1; }

  // Whether the next pixels lie within one colour, though they cross several rows of the picture.
  [[gnu::always_inline]] static bool isPlain(const Run& run, int at, const CardPicture::Level& level) {
    const Place first = run.placeAt(at), last = run.placeAt(lastOf(run, at));
    const int column = first.column >> 16, end = last.column >> 16;
    const int upper = std::min(first.row, last.row) >> 16, lower = std::max(first.row, last.row) >> 16;
    for (int row = upper; row <= lower; ++row) {
      const CardPicture::Level::Plain plain = level.plain[std::size_t(row * level.stride + column)];
      if (end >= column + plain.right || end <= column - plain.left) return false;
    }
    return true;
  }

  [[gnu::always_inline]] static void layPlain(const Stretch& stretch, int at, int end, Pixel color,
                                              const LaneInk& ink) {
    if (color == 0) return;
    const Pixels laid = inked(Pixels{} + color, ink);
    for (; at < end; at += count) Base::put(stretch, at, laid, Base::inSight(stretch, at));
  }

  [[gnu::always_inline]] static void layMixed(const Run& run, int at, const CardPicture::Level& level,
                                              const LaneInk& ink) {
    const Ints shown = Base::inSight(run.stretch, at);
    if (!Base::any(shown)) return;
    const int last = run.stretch.length - 1;  // beyond the run there may be no picture
    const Ints all = Base::numbersFrom(at), steps = all < last ? all : last;
    const Ints columns = run.place.column + steps * run.step.column, rows = run.place.row + steps * run.step.row;
    const Pixels laid = inked(sampled(run, at, level, columns, rows), ink);
    if (Base::any(laid)) Base::put(run.stretch, at, laid, shown);
  }

  // Interpolates each pixel between the four pixels around its place.
  [[gnu::always_inline]] static Pixels sampled(const Run& run, int at, const CardPicture::Level& level, Ints columns,
                                               Ints rows) {
    const Pairs down = Base::paired(Pixels(rows >> 8 & 255)), right = Base::paired(Pixels(columns >> 8 & 255));
    const Ints offsets = (rows >> 16) * level.stride + (columns >> 16);
    const Pixel* const pixels = level.pixels.data();
    if constexpr (canPick) {
      // Fast path: mostly all places lie in one row, near each other.
      const Place first = run.placeAt(at), last = run.placeAt(lastOf(run, at));
      const int begin = std::min(first.column, last.column) >> 16, end = std::max(first.column, last.column) >> 16;
      const int row = first.row >> 16, offset = row * level.stride + begin;
      const std::size_t beyond = std::size_t(offset + level.stride + 2 * count + 1);
      if (row == last.row >> 16 && end - begin < 2 * count && beyond <= level.pixels.size()) {
        const Ints places = offsets - offset;
        const Pixel *const upper = pixels + offset, *const lower = upper + level.stride;
        // An enlarged picture has fewer pixels to mix than there are places.
        if (run.step.row == 0 && end - begin < count - 1) {
          const Pixels both = mixed(Base::template loaded<Pixels>(upper), Base::template loaded<Pixels>(lower), down);
          return mixed(__builtin_shufflevector(both, places), __builtin_shufflevector(both, places + 1), right);
        }
        return mixed(mixed(picked(upper, places), picked(lower, places), down),
                     mixed(picked(upper + 1, places), picked(lower + 1, places), down), right);
      }
    }
    std::array<std::uint32_t, count> each;
    std::memcpy(each.data(), &offsets, sizeof each);
    Pixels upperLeft, upperRight, lowerLeft, lowerRight;
    gather(pixels, each, upperLeft, upperRight);
    gather(pixels + level.stride, each, lowerLeft, lowerRight);
    return mixed(mixed(upperLeft, lowerLeft, down), mixed(upperRight, lowerRight, down), right);
  }

  // Picks lanes out of 2 × `count` pixels in a row.
  [[gnu::always_inline]] static Pixels picked(const Pixel* from, Ints places) {
    const Pixels near = Base::template loaded<Pixels>(from), far = Base::template loaded<Pixels>(from + count);
    return places < count ? __builtin_shufflevector(near, places) : __builtin_shufflevector(far, places);
  }

  [[gnu::always_inline]] static void gather(const Pixel* pixels, const std::array<std::uint32_t, count>& at,
                                            Pixels& left, Pixels& right) {
    const auto two = [&](std::size_t lane) __attribute__((always_inline)) {
      std::uint64_t both;
      std::memcpy(&both, pixels + at[lane], sizeof both);
      return both;
    };
    // In this order, left and right pixels are separated fastest.
    if constexpr (count == 8) {
      const Pixels one = Pixels(Words{two(0), two(1), two(4), two(5)}),
                   other = Pixels(Words{two(2), two(3), two(6), two(7)});
      left = __builtin_shufflevector(one, other, 0, 2, 8, 10, 4, 6, 12, 14);
      right = __builtin_shufflevector(one, other, 1, 3, 9, 11, 5, 7, 13, 15);
    } else {
      const Pixels one = Pixels(Words{two(0), two(1), two(2), two(3), two(4), two(5), two(6), two(7)}),
                   other = Pixels(Words{two(8), two(9), two(10), two(11), two(12), two(13), two(14), two(15)});
      left = __builtin_shufflevector(one, other, 0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 30);
      right = __builtin_shufflevector(one, other, 1, 3, 5, 7, 9, 11, 13, 15, 17, 19, 21, 23, 25, 27, 29, 31);
    }
  }

  [[gnu::always_inline]] static Pixels mixed(Pixels one, Pixels other, Pairs share) {
    const Channels a = Base::split(one), b = Base::split(other);
    const Pairs rest = 256 - share;
    return Base::joined(
        {(a.blueRed * rest + b.blueRed * share + 128) >> 8, (a.greenAlpha * rest + b.greenAlpha * share + 128) >> 8});
  }

  [[gnu::always_inline]] static Pairs inked(Pairs channels, Pairs alpha, std::uint32_t multiply, std::uint32_t add) {
    return Base::atMost255(Base::scaled(channels, Pairs(Pixels{} + multiply)) +
                           Base::scaled(alpha, Pairs(Pixels{} + add)));
  }

  [[gnu::always_inline]] static Pixels inked(Pixels pixels, const LaneInk& ink) {
    if (ink.isNone) return pixels;
    const Channels own = Base::split(pixels);
    const Pairs alpha = Base::paired(pixels >> 24);
    return Base::joined({inked(own.blueRed, alpha, ink.multiply.blueRed, ink.add.blueRed),
                         inked(own.greenAlpha, alpha, ink.multiply.greenAlpha, ink.add.greenAlpha)});
  }
};

using LayRun = void(const Run& run, const CardPicture::Level& level, const LaneInk& ink);
void layPlainly(const Run& run, const CardPicture::Level& level, const LaneInk& ink) {
  PictureLanes<8, false>::lay(run, level, ink);
}
[[gnu::target("avx2")]] void layWithAvx2(const Run& run, const CardPicture::Level& level, const LaneInk& ink) {
  PictureLanes<8, true>::lay(run, level, ink);
}
[[gnu::target("avx512bw,avx512vl")]] void layWithAvx512(const Run& run, const CardPicture::Level& level,
                                                        const LaneInk& ink) {
  PictureLanes<16, true>::lay(run, level, ink);
}
constexpr std::array<LayRun*, 3> layRuns{layPlainly, layWithAvx2, layWithAvx512};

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
  float farthest = std::numeric_limits<float>::max();
  for (const InkedPoint& corner : corners) {
    middle += Vec2(corner.at) / float(corners.size());
    farthest = std::min(farthest, std::abs(whole.at(Vec2(corner.at))));
  }

  const float distance = 1 / whole.at(middle);
  const Vec2 place = Vec2(across.at(middle), up.at(middle)) * distance;
  const Vec2 size{picture.width(), picture.height()};
  const Vec2 perColumn = (Vec2(across.dx, up.dx) - place * whole.dx) * distance * size;
  const Vec2 perRow = (Vec2(across.dy, up.dy) - place * whole.dy) * distance * size;
  const CardPicture::Level& level = picture.levelFor(std::sqrt(length(perColumn) * length(perRow)));

  // Where the picture isn't cut, it fades out up to the middle of its transparent edge.
  const Vec2 edge = 0.5f / Vec2(level.width, level.height);
  for (int side : {0, 1}) {
    if (low[side] <= 0) low[side] = -edge[side];
    if (high[side] >= 1) high[side] = 1 + edge[side];
  }
  // Along a row of an upright card w hardly changes, so the runs are long.
  const float straight = std::sqrt(4 * mostAstray * farthest / std::max(std::abs(whole.dx), farthest * 1e-9f + 1e-30f));
  put(Thing::picture, pictures_.size(), partInSight(low, high));
  pictures_.push_back({*slopes, &level, ink, int(std::max(straight, shortestRun)) / 8 * 8, depth});
}

void Raster::Strip::paint(const Picture& picture, PixelRange reach) {
  const auto& [across, up, whole, near] = picture.slopes;
  const CardPicture::Level& level = *picture.level;
  const auto placeAt = [&](int x, int y) {
    const Vec2 pixel{float(x) + 0.5f, float(y) + 0.5f};
    const float there = 1 / whole.at(pixel);
    const float columnThere = across.at(pixel) * there * level.width + 0.5f;
    const float rowThere = (1 - up.at(pixel) * there) * level.height + 0.5f;
    return Place{std::int32_t(std::clamp(columnThere, 0.f, float(level.columns) + 0.99f) * 65536),
                 std::int32_t(std::clamp(rowThere, 0.f, float(level.rows) + 0.99f) * 65536)};
  };
  const PictureInk& ink = picture.ink;
  const LaneInk laneInk{factors(ink.multiply), factors(Vec4(ink.add, 0)), ink.isNone()};
  const auto& layRun = layRuns[std::size_t(laneForm)];
  for (int y = reach.begin; y < reach.end; ++y) {
    const auto [begin, end] = span(y);
    for (int x = begin; x < end; x += picture.straight) {
      const int length = std::min(picture.straight, end - x), steps = std::max(length - 1, 1);
      const Place first = placeAt(x, y), last = placeAt(x + length - 1, y);
      const Place step{(last.column - first.column) / steps, (last.row - first.row) / steps};
      const Stretch stretch{pixels(y) + x,
                            depths(y) + x,
                            length,
                            raster_.width_ - x,
                            near.at({float(x) + 0.5f, float(y) + 0.5f}),
                            near.dx,
                            picture.depth == Depth::write};
      layRun({stretch, first, step}, level, laneInk);
    }
  }
}

}  // namespace engine

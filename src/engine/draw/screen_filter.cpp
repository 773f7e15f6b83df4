#include "engine/draw/screen_filter.h"

#include "engine/draw/surface.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>
#include <vector>

namespace engine {

namespace {

// Source and target of a filter, of the same size. Passed by value, so that the compiler knows that written pixels
// can't change it.
struct Change {
  const Pixel* from;
  Pixel* to;
  int width, height;
  const ScreenFilter& filter;
  std::vector<Pixel>& spare;  // buffer for an intermediate step

  const Pixel* source(int y) const { return from + std::ptrdiff_t(y) * width; }
  Pixel* target(int y) const { return to + std::ptrdiff_t(y) * width; }
  // Converts a share of the picture's height to whole pixels.
  int share(float ofHeight) const { return int(std::lround(ofHeight * float(height))); }
};

// Blends two pixels; `share` is that of the second, in 256ths.
constexpr Pixel mixed(Pixel one, Pixel other, std::uint32_t share) {
  return faded(one, 256 - share) + faded(other, share);
}

std::uint32_t in256ths(float share) { return std::uint32_t(clamp01(share) * 256); }

constexpr std::uint32_t brightness(Pixel p) {
  return ((p >> 16 & 255) * 77 + (p >> 8 & 255) * 150 + (p & 255) * 29) >> 8;
}

[[gnu::target_clones("default", "avx2")]] void tint(Change change) {
  const std::uint32_t share = in256ths(change.filter.strength * change.filter.color.a);
  const Pixel color = toPixel(change.filter.color.withAlpha(1));
  for (int i = 0; i < change.width * change.height; ++i) change.to[i] = mixed(change.from[i], color, share);
}

[[gnu::target_clones("default", "avx2")]] void darkenRim(Pixel* __restrict row, const std::uint32_t* __restrict across,
                                                         int count, std::uint32_t down, Pixel color,
                                                         std::uint32_t strength) {
  // Squared distance at which the rim begins, and how fast it thickens there.
  constexpr std::uint32_t clear = 73, steepness = 358;
  for (int x = 0; x < count; ++x) {
    const std::uint32_t out = across[x] + down, dense = (out > clear ? out - clear : 0) * steepness >> 8;
    row[x] = mixed(row[x], color, dense * (512 - dense) * strength >> 16);
  }
}

void vignette(Change change) {
  // A pixel's squared distance from the middle is the sum of its column's and its row's; 256 at the corners.
  const auto squares = [](int size) {
    std::vector<std::uint32_t> result;
    for (int i = 0; i < size; ++i) {
      const float out = (float(i) + 0.5f) / float(size) * 2 - 1;
      result.push_back(std::uint32_t(out * out * 128));
    }
    return result;
  };
  const std::vector<std::uint32_t> columns = squares(change.width), rows = squares(change.height);
  const std::uint32_t strength = in256ths(change.filter.strength * change.filter.color.a);
  const Pixel color = toPixel(change.filter.color.withAlpha(1));
  for (int y = 0; y < change.height; ++y)
    darkenRim(change.target(y), columns.data(), change.width, rows[std::size_t(y)], color, strength);
}

// Sums of neighbouring pixels, for blurring, with 16 bits for each channel. The blur is 2^windowBits pixels wide.
constexpr int windowBits = 4, reach = 1 << windowBits >> 1;
constexpr std::uint64_t spread(Pixel p) { return (p & 0xFF00FF) | std::uint64_t(p & 0xFF00FF00) << 24; }
constexpr Pixel averaged(std::uint64_t sum) {
  const std::uint64_t channels = sum >> windowBits & 0x00FF00FF00FF00FF;
  return Pixel(channels | channels >> 24);
}

void smear(Change change) {
  const std::uint32_t share = in256ths(change.filter.strength);
  const int last = change.width - 1;
  for (int y = 0; y < change.height; ++y) {
    const Pixel* from = change.source(y);
    std::uint64_t sum = 0;
    for (int x = -reach; x < reach; ++x) sum += spread(from[std::clamp(x, 0, last)]);
    for (int x = 0; x <= last; ++x) {
      change.target(y)[x] = mixed(from[x], averaged(sum), share);
      sum += spread(from[std::min(x + reach, last)]) - spread(from[std::max(x - reach, 0)]);
    }
  }
}

[[gnu::target_clones("default", "avx2")]] void partColors(Pixel* __restrict row, const Pixel* __restrict from,
                                                          int count, int drift) {
  for (int x = 0; x < count; ++x)
    row[x] = (from[x] & 0xFF00FF00) | (from[x - drift] & 0xFF0000) | (from[x + drift] & 0xFF);
}

void chromatic(Change change) {
  const int drift = std::clamp(change.share(0.012f * change.filter.strength), 0, change.width);
  change.spare.resize(std::size_t(change.width + 2 * drift));
  Pixel* const from = change.spare.data() + drift;
  for (int y = 0; y < change.height; ++y) {
    Pixel* const row = change.target(y);
    std::fill_n(from - drift, drift, row[0]);
    std::copy_n(row, change.width, from);
    std::fill_n(from + change.width, drift, row[change.width - 1]);
    partColors(row, from, change.width, drift);
  }
}

void twirl(Change change) {
  // Rotation by squared distance from the middle: full in the middle, none at the corners.
  constexpr float fullTurn = 3.5f;
  std::array<Vec2, 257> turns;
  for (std::size_t i = 0; i < turns.size(); ++i) {
    const float out = std::sqrt(float(i) / 256), angle = fullTurn * change.filter.strength * (1 - out) * (1 - out);
    turns[i] = {std::cos(angle), std::sin(angle)};
  }
  const Vec2 middle = Vec2(change.width, change.height) / 2.f;
  const float scale = 256 / lengthSquared(middle);
  const Vec2 last(change.width - 1, change.height - 1);
  const auto sourceOf = [&](int x, int y) {  // 16.16 fixed point
    const Vec2 out = Vec2(x, y) + 0.5f - middle;
    const float way = std::min(lengthSquared(out) * scale, 255.99f);
    const Vec2 turn = lerp(turns[std::size_t(way)], turns[std::size_t(way) + 1], way - float(int(way)));
    const Vec2 place = middle + Vec2(out.x * turn.x - out.y * turn.y, out.x * turn.y + out.y * turn.x);
    return glm::ivec2(glm::clamp(place, Vec2(0), last + 0.5f) * 65536.f);
  };
  // Source positions are computed every `exactEvery` pixels and interpolated between.
  constexpr int exactEvery = 16;
  for (int y = 0; y < change.height; ++y) {
    glm::ivec2 next = sourceOf(0, y);
    for (int x = 0; x < change.width; x += exactEvery) {
      glm::ivec2 place = std::exchange(next, sourceOf(x + exactEvery, y));
      const glm::ivec2 step = (next - place) / exactEvery;
      for (int i = x; i < std::min(x + exactEvery, change.width); ++i, place += step)
        change.target(y)[i] = change.source(place.y >> 16)[place.x >> 16];
    }
  }
}

// Copies the picture to the target, for filters that draw on top of it.
Surface copied(Change change) {
  std::copy_n(change.from, change.width * change.height, change.to);
  Surface surface;
  surface.pixels = change.to;
  surface.stride = change.width;
  surface.clip = {0, 0, change.width, change.height};
  return surface;
}

// Lights up the picture with a flash every `interval` seconds, which then fades.
void lightning(Change change) {
  constexpr double interval = 11;
  constexpr float fading = 0.35f, brightest = 0.3f;
  const auto since = float(std::fmod(change.filter.time + interval / 2, interval));
  if (since < 0 || since >= fading) return;
  const std::uint32_t share = in256ths(brightest * (1 - since / fading));
  for (int i = 0; i < change.width * change.height; ++i) change.to[i] = mixed(change.to[i], 0xFFFFFFFF, share);
}

void rain(Change change) {
  const Surface surface = copied(change);
  lightning(change);
  constexpr int streaks = 260;
  const float height = float(change.height), slant = -0.13f;
  for (int i = 0; i < streaks; ++i) {
    // Returns a pseudo-random number from 0 to 1, the same for a streak in every frame.
    const auto scattered = [&](float seed) {
      const float value = std::sin(float(i) * seed) * 437.5f;
      return value - std::floor(value);
    };
    const float size = 0.4f + 0.6f * scattered(12.99f), streak = 0.09f * size * height;
    const double fall = double(scattered(78.23f)) + change.filter.time * double(1 + size);
    const float y = float(fall - std::floor(fall)) * 1.2f * height;
    const float x = scattered(39.35f) * (float(change.width) + 0.2f * height) + slant * y;
    const float alpha = change.filter.color.a * change.filter.strength * size * 0.6f;
    putLine(surface, {x, y}, {x - slant * streak, y - streak}, std::max(0.003f * size * height, 1.f),
            toPixel(change.filter.color.withAlpha(alpha)));
  }
}

void hexagons(Change change) {
  const Surface surface = copied(change);
  const float side = 0.05f * float(change.height), half = side * std::sqrt(3.f) / 2;
  const Vec2 middle = Vec2(change.width, change.height) / 2.f;
  for (int row = 0; float(row) * side * 1.5f < float(change.height) + side; ++row)
    for (int column = 0; float(column) * half * 2 < float(change.width) + half * 2; ++column) {
      const Vec2 top{float(column * 2 + row % 2) * half, (float(row) * 1.5f - 1) * side};
      const float rim = clamp01(lengthSquared((top - middle) / middle) / 1.5f);
      if (rim < 0.03f) continue;
      const Pixel color = toPixel(change.filter.color.withAlpha(change.filter.color.a * change.filter.strength * rim));
      // Each hexagon draws three of its sides; the neighbours draw the others.
      const Vec2 left = top + Vec2(-half, side / 2), right = top + Vec2(half, side / 2);
      putLine(surface, top, left, side * 0.06f, color);
      putLine(surface, top, right, side * 0.06f, color);
      putLine(surface, right, right + Vec2(0, side), side * 0.06f, color);
    }
}

[[gnu::target_clones("default", "avx2")]] void inkLines(Change change) {
  const int strength = int(in256ths(change.filter.strength)) * 4;
  constexpr Pixel ink = 0xFF1B2233;
  for (int y = 0; y < change.height; ++y) {
    const Pixel *row = change.source(y), *below = change.source(std::min(y + 1, change.height - 1));
    Pixel* target = change.target(y);
    for (int x = 0; x + 1 < change.width; ++x) {
      const int here = int(brightness(row[x]));
      const int step = std::abs(here - int(brightness(row[x + 1]))) + std::abs(here - int(brightness(below[x])));
      target[x] = mixed(row[x], ink, std::uint32_t(std::min(step * strength >> 8, 256)));
    }
    target[change.width - 1] = row[change.width - 1];
  }
}

// In the order of ScreenFilter::Kind.
constexpr std::array looks{tint, vignette, smear, chromatic, twirl, rain, hexagons, inkLines};

}  // namespace

void ScreenFilters::apply(const ScreenFilter& filter, Bitmap& picture) {
  if (filter.strength <= 0 || picture.empty()) return;
  const auto look = looks[std::size_t(filter.kind)];
  Pixel* const pixels = picture.edit().data();
  const bool worksInPlace = filter.kind == ScreenFilter::Kind::vignette || filter.kind == ScreenFilter::Kind::chromatic;
  if (worksInPlace) return look({pixels, pixels, picture.width(), picture.height(), filter, spare_});
  if (before_.width() != picture.width() || before_.height() != picture.height())
    before_ = Bitmap(picture.width(), picture.height());
  // Copied, not swapped: painters keep pointers to the picture's memory.
  std::ranges::copy(picture.pixels(), before_.edit().begin());
  look({before_.pixels().data(), pixels, picture.width(), picture.height(), filter, spare_});
}

}  // namespace engine

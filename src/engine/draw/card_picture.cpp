#include "engine/draw/card_picture.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace engine {

namespace {

using Level = CardPicture::Level;

// With more picture pixels than this for each screen pixel, the next smaller mipmap level is used, because it flickers
// less in motion.
constexpr float coarsest = 1.5f;

Pixel average(Pixel a, Pixel b, Pixel c, Pixel d) {
  Pixel result = 0;
  for (int shift : {0, 8, 16, 24})
    result |= ((a >> shift & 255) + (b >> shift & 255) + (c >> shift & 255) + (d >> shift & 255) + 2) / 4 << shift;
  return result;
}

Level emptyLevel(int columns, int rows) {
  Level level;
  level.columns = columns;
  level.rows = rows;
  level.stride = columns + 2;
  level.pixels.resize(std::size_t(level.stride) * std::size_t(rows + 2));
  return level;
}

Pixel& pixel(Level& level, int column, int row) {
  return level.pixels[std::size_t(row + 1) * std::size_t(level.stride) + std::size_t(column + 1)];
}

Level halved(const Level& from) {
  Level level = emptyLevel((from.columns + 1) / 2, (from.rows + 1) / 2);
  level.width = from.width / 2;
  level.height = from.height / 2;
  for (int row = 0; row < level.rows; ++row)
    for (int column = 0; column < level.columns; ++column) {
      const Pixel *upper = from.at(2 * column, 2 * row), *lower = upper + from.stride;
      pixel(level, column, row) = average(upper[0], upper[1], lower[0], lower[1]);
    }
  return level;
}

void findPlain(Level& level) {
  level.plain.resize(level.pixels.size());
  const std::size_t stride = std::size_t(level.stride);
  const auto grown = [](std::uint8_t reach) { return std::uint8_t(std::min(reach + 1, 255)); };
  for (std::size_t row = 0; row + stride < level.pixels.size(); row += stride) {
    const Pixel *upper = &level.pixels[row], *lower = upper + stride;
    Level::Plain* plain = &level.plain[row];
    for (std::size_t i = 0; i + 1 < stride; ++i) {
      if (upper[i] != upper[i + 1] || upper[i] != lower[i] || upper[i] != lower[i + 1]) continue;
      plain[i].left = grown(i > 0 ? plain[i - 1].left : 0);
    }
    for (std::size_t i = stride - 1; i-- > 0;)
      if (plain[i].left > 0) plain[i].right = grown(plain[i + 1].right);
  }
}

// Returns a white picture. `alpha` is called with points from -1 to 1 in both directions, y up.
template <class Alpha>
CardPicture whitePicture(Alpha alpha) {
  constexpr int size = 64;
  Bitmap bitmap(size, size);
  for (int row = 0; row < size; ++row)
    for (int column = 0; column < size; ++column) {
      const Vec2 point{(float(column) + 0.5f) * 2 / size - 1, 1 - (float(row) + 0.5f) * 2 / size};
      bitmap.set(column, row, {1, 1, 1, alpha(point)});
    }
  return CardPicture(bitmap);
}

// How much of a pixel lies within an outline, given the distance inward.
float covered(float inward) { return clamp01(inward * 32 + 0.5f); }

}  // namespace

CardPicture::CardPicture(const PackedBitmap& bitmap) {
  Level first = emptyLevel(std::max(bitmap.width(), 1), std::max(bitmap.height(), 1));
  first.width = float(first.columns);
  first.height = float(first.rows);
  const Bitmap pixels = bitmap.unpacked();
  for (int row = 0; row < pixels.height(); ++row)
    std::copy_n(pixels.pixels().data() + row * pixels.width(), pixels.width(), &pixel(first, 0, row));
  levels_.push_back(std::move(first));
  while (levels_.back().columns > 1 || levels_.back().rows > 1) levels_.push_back(halved(levels_.back()));
  for (Level& level : levels_) findPlain(level);
}

std::shared_ptr<const CardPicture> CardPicture::of(const PackedBitmap& bitmap) {
  static std::unordered_map<std::uint64_t, std::weak_ptr<const CardPicture>> made;
  if (const auto known = made.find(bitmap.stamp()); known != made.end())
    if (auto picture = known->second.lock()) return picture;
  std::erase_if(made, [](const auto& entry) { return entry.second.expired(); });
  const auto picture = std::make_shared<const CardPicture>(bitmap);
  made[bitmap.stamp()] = picture;
  return picture;
}

const Level& CardPicture::levelFor(float pixelsPerStep) const {
  std::size_t level = 0;
  for (; pixelsPerStep > coarsest && level + 1 < levels_.size(); pixelsPerStep /= 2) ++level;
  return levels_[level];
}

namespace marks {

const CardPicture& disc() {
  static const CardPicture picture = whitePicture([](Vec2 p) {
    const float rest = clamp01(1 - lengthSquared(p));
    return rest * rest * (3 - 2 * rest);
  });
  return picture;
}

const CardPicture& shadow() {
  static const CardPicture picture = whitePicture([](Vec2 p) {
    const float rim = clamp01((1 - length(p)) * 3);
    return rim * rim * (3 - 2 * rim);
  });
  return picture;
}

const CardPicture& spark() {
  static const CardPicture picture = whitePicture([](Vec2 p) {
    const float rays = 1 - std::sqrt(std::abs(p.x)) - std::sqrt(std::abs(p.y));
    return covered(rays) + clamp01(0.5f - length(p)) * 0.5f;
  });
  return picture;
}

const CardPicture& scrap() {
  static const CardPicture picture = whitePicture([](Vec2 p) {
    const float torn = 0.06f * std::sin(p.x * 9) + 0.04f * std::sin(p.x * 23 + 1);
    return covered(std::min(0.85f - std::abs(p.x + p.y * 0.2f), 0.6f + torn - std::abs(p.y)));
  });
  return picture;
}

const CardPicture& drop() {
  static const CardPicture picture = whitePicture([](Vec2 p) {
    // A ball below, drawn out to a tip above.
    const Vec2 ball{p.x, p.y + 0.4f};
    const float taper = clamp01((0.95f - p.y) / 1.35f);
    return covered(std::max(0.55f - length(ball), p.y > -0.4f ? 0.55f * taper * taper - std::abs(p.x) : -1.f));
  });
  return picture;
}

}  // namespace marks

}  // namespace engine

// Bitmaps in other sizes.
#include "engine/draw/packed_bitmap.h"

#include <cmath>

namespace engine {

namespace {

// Where the lines (rows or columns) of a scaled picture come from: `count` neighbouring source lines each. Their shares
// are in 256ths, those of all first neighbours first.
struct Taps {
  int count = 0;
  std::vector<int> first;
  std::vector<std::uint32_t> shares;
};

// Shrinking averages all that a new line covers, which are whole ones for a half or a third; growing blends the two
// nearest.
Taps tapsFor(int from, int to) {
  const float step = float(from) / float(to), reach = std::max(step, 1.f);
  Taps taps;
  taps.count = from % to == 0 ? from / to : std::min(int(std::ceil(reach)) + 1, from);
  taps.shares.resize(std::size_t(to * taps.count));
  for (int i = 0; i < to; ++i) {
    const float center = (float(i) + 0.5f) * step;
    const float low = std::max(center - reach / 2, 0.f), high = std::min(center + reach / 2, float(from));
    const int first = std::min(int(low), from - taps.count);
    taps.first.push_back(first);
    std::uint32_t given = 0;
    for (int k = 0; k < taps.count; ++k) {
      const float covered = std::clamp(float(first + k + 1), low, high) - low;
      const auto upToHere = std::uint32_t(std::lround(covered / (high - low) * 256));
      taps.shares[std::size_t(k * to + i)] = upToHere - given;
      given = upToHere;
    }
  }
  return taps;
}

// A row under way: two channels at a time, each with 8 bits to spare for the shares.
class Sums {
 public:
  explicit Sums(int width) : redBlue_(std::size_t(width)), alphaGreen_(std::size_t(width)) { clear(); }

  void clear() {
    std::ranges::fill(redBlue_, 0x800080);  // rounds
    std::ranges::fill(alphaGreen_, 0x800080);
  }

  [[gnu::target_clones("default", "avx2")]] void addRow(const Pixel* from, std::uint32_t share) {
    std::uint32_t* __restrict first = redBlue_.data();
    std::uint32_t* __restrict second = alphaGreen_.data();
    for (std::size_t x = 0; x < redBlue_.size(); ++x) {
      first[x] += (from[x] & 0xFF00FF) * share;
      second[x] += (from[x] >> 8 & 0xFF00FF) * share;
    }
  }

  [[gnu::target_clones("default", "avx2")]] void addPicked(const Pixel* from, const int* places,
                                                           const std::uint32_t* shares) {
    std::uint32_t* __restrict first = redBlue_.data();
    std::uint32_t* __restrict second = alphaGreen_.data();
    for (std::size_t x = 0; x < redBlue_.size(); ++x) {
      const Pixel pixel = from[places[x]];
      first[x] += (pixel & 0xFF00FF) * shares[x];
      second[x] += (pixel >> 8 & 0xFF00FF) * shares[x];
    }
  }

  [[gnu::target_clones("default", "avx2")]] void write(Pixel* __restrict to) const {
    for (std::size_t x = 0; x < redBlue_.size(); ++x)
      to[x] = (redBlue_[x] >> 8 & 0xFF00FF) | (alphaGreen_[x] & 0xFF00FF00);
  }

 private:
  std::vector<std::uint32_t> redBlue_, alphaGreen_;
};

const Bitmap& whole(const Bitmap& bitmap) { return bitmap; }
Bitmap whole(const PackedBitmap& bitmap) { return bitmap.unpacked(); }

// Gives a picture's rows, asked for from the top down. The last `kept` ones hold.
auto rowsOf(const Bitmap& bitmap, int) {
  return [pixels = bitmap.pixels().data(), width = bitmap.width()](int y) { return pixels + y * width; };
}

auto rowsOf(const PackedBitmap& bitmap, int kept) {
  return [reader = PackedBitmap::Reader(bitmap), width = bitmap.width(), kept,
          rows = std::vector<Pixel>(std::size_t(bitmap.width() * kept)), read = 0](int y) mutable -> const Pixel* {
    for (; read <= y; ++read) reader.read(&rows[std::size_t(read % kept * width)], width);
    return &rows[std::size_t(y % kept * width)];
  };
}

// Writes the rows of a picture that is brought to another height, asked for from the top down.
template <class Picture>
auto rowsDown(const Picture& picture, int height) {
  Taps taps = tapsFor(picture.height(), height);
  auto row = rowsOf(picture, taps.count);
  return
      [taps = std::move(taps), row = std::move(row), sums = Sums(picture.width()), height](int y, Pixel* to) mutable {
        sums.clear();
        for (int k = 0; k < taps.count; ++k)
          sums.addRow(row(taps.first[std::size_t(y)] + k), taps.shares[std::size_t(k * height + y)]);
        sums.write(to);
      };
}

template <class Picture>
Bitmap scaledDown(const Picture& picture, int height) {
  if (height == picture.height()) return whole(picture);
  Bitmap result(picture.width(), height);
  Pixel* to = result.edit().data();
  auto write = rowsDown(picture, height);
  for (int y = 0; y < height; ++y, to += picture.width()) write(y, to);
  return result;
}

// `row` gives the rows, which are `from` pixels wide.
template <class Rows>
Bitmap scaledAcross(Rows row, int from, int width, int height) {
  const Taps taps = tapsFor(from, width);
  Bitmap result(width, height);
  Pixel* to = result.edit().data();
  Sums sums(width);
  for (int y = 0; y < height; ++y, to += width, sums.clear()) {
    const Pixel* const pixels = row(y);
    for (int k = 0; k < taps.count; ++k)
      sums.addPicked(pixels + k, taps.first.data(), &taps.shares[std::size_t(k * width)]);
    sums.write(to);
  }
  return result;
}

template <class Picture>
Bitmap scaledAcross(const Picture& picture, int width) {
  return scaledAcross(rowsOf(picture, 1), picture.width(), width, picture.height());
}

// Many pictures have the width or the height already. Otherwise the smaller one stands in between; where that is the
// lower one, each of its rows is used at once.
template <class Picture>
Bitmap scaledBothWays(const Picture& picture, int width, int height) {
  if (picture.empty() || width <= 0 || height <= 0) return {};
  if (width == picture.width()) return scaledDown(picture, height);
  if (height == picture.height()) return scaledAcross(picture, width);
  if (height > picture.height()) return scaledDown(scaledAcross(picture, width), height);
  auto lowerRow = [write = rowsDown(picture, height),
                   pixels = std::vector<Pixel>(std::size_t(picture.width()))](int y) mutable {
    write(y, pixels.data());
    return pixels.data();
  };
  return scaledAcross(std::move(lowerRow), picture.width(), width, height);
}

}  // namespace

Bitmap Bitmap::scaled(int width, int height) const { return scaledBothWays(*this, width, height); }
Bitmap PackedBitmap::scaled(int width, int height) const { return scaledBothWays(*this, width, height); }

Bitmap Bitmap::scaledInBlocks(int width, int height) const {
  if (empty()) return {};
  Bitmap result(width, height);
  auto to = result.data_.begin();
  for (int y = 0; y < result.rows_; ++y) {
    const Pixel* row = &data_[std::size_t(y * rows_ / result.rows_) * std::size_t(columns_)];
    for (int x = 0; x < result.columns_; ++x) *to++ = row[x * columns_ / result.columns_];
  }
  return result;
}

}  // namespace engine

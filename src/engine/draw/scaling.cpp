// Implements Bitmap::scaled and Bitmap::scaledInBlocks.
#include <algorithm>
#include <cmath>

#include "engine/draw/bitmap.h"

namespace engine {

namespace {

// Weights for scaling in one direction: each line (row or column) of the result is a sum of `count` neighbouring source
// lines. Their shares are in 256ths, those of all first neighbours first.
struct Taps {
  int count = 0;
  std::vector<int> first;
  std::vector<std::uint32_t> shares;
};

// Shrinking averages all source lines that a new line covers, which are whole ones for a half or a third; growing
// blends the two nearest.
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

// A row being summed up: two channels in each integer, both with 8 spare bits for the shares.
class Sums {
 public:
  explicit Sums(int width) : redBlue_(std::size_t(width)), alphaGreen_(std::size_t(width)) { clear(); }

  void clear() {
    std::ranges::fill(redBlue_, 0x800080);  // one half for each channel, for rounding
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

}  // namespace

// Scales to the height first and then to the width, or the other way round where that is less work. Many pictures need
// only one of the two.
Bitmap Bitmap::scaled(int width, int height) const {
  if (empty() || width <= 0 || height <= 0) return {};
  if (width == columns_ && height == rows_) return *this;
  if (width != columns_ && height > rows_) return scaled(width, rows_).scaled(width, height);
  const Taps down = tapsFor(rows_, height), across = tapsFor(columns_, width);
  Bitmap result(width, height);
  Pixel* to = result.data_.data();
  std::vector<Pixel> lowered(std::size_t(width == columns_ ? 0 : columns_));
  Sums sumsDown(columns_), sumsAcross(width);
  for (int y = 0; y < height; ++y, to += width) {
    const Pixel* row = data_.data() + std::ptrdiff_t(down.first[std::size_t(y)]) * columns_;
    if (height != rows_) {
      sumsDown.clear();
      for (int k = 0; k < down.count; ++k)
        sumsDown.addRow(row + k * columns_, down.shares[std::size_t(k * height + y)]);
      sumsDown.write(width == columns_ ? to : lowered.data());
      row = lowered.data();
    }
    if (width == columns_) continue;
    sumsAcross.clear();
    for (int k = 0; k < across.count; ++k)
      sumsAcross.addPicked(row + k, across.first.data(), &across.shares[std::size_t(k * width)]);
    sumsAcross.write(to);
  }
  return result;
}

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

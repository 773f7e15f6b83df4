// A compressed bitmap, for storage only. It takes about a twentieth of the memory, because most of a drawing is plain
// colour, which is stored once for each run of pixels.
#pragma once

#include <memory>

#include "engine/draw/bitmap.h"

namespace engine {

class PackedBitmap {
 public:
  PackedBitmap() = default;
  PackedBitmap(const Bitmap& bitmap);

  int width() const { return columns_; }
  int height() const { return rows_; }
  bool empty() const { return !content_; }
  // The stamp of the original bitmap.
  std::uint64_t stamp() const { return edition_; }
  Pixel pixel(int x, int y) const;

  // Fast enough to be called whenever the pixels are needed.
  Bitmap unpacked() const;

 private:
  // A run of consecutive pixels, with one colour for all (`isPlain`) or one for each.
  struct Stretch {
    std::uint32_t length : 31;
    std::uint32_t isPlain : 1;
  };

  struct Content {
    std::vector<Stretch> stretches;
    std::vector<Pixel> colors;
  };

  int columns_ = 0, rows_ = 0;
  std::uint64_t edition_ = 0;
  std::shared_ptr<const Content> content_;
};

}  // namespace engine

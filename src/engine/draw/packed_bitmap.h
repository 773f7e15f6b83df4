// A bitmap that is kept, not worked on. Most of a drawing is plain colour, so it takes about a twentieth of the room.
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
  // That of the bitmap.
  std::uint64_t stamp() const { return edition_; }
  Pixel pixel(int x, int y) const;

  // Quick enough to do whenever the pixels are needed.
  Bitmap unpacked() const;

 private:
  // Pixels in their order: so many of one colour, or of a colour each.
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

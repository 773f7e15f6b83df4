// A bitmap that is kept, not worked on. Most of a drawing is plain colour, so it takes about a twentieth of the room.
#pragma once

#include "engine/draw/bitmap.h"

namespace engine {

class PackedBitmap {
 public:
  PackedBitmap() = default;
  PackedBitmap(const Bitmap& bitmap);

  int width() const { return columns; }
  int height() const { return rows; }
  bool empty() const { return stretches.empty(); }
  // That of the bitmap.
  std::uint64_t stamp() const { return edition; }
  Pixel pixel(int x, int y) const;

  // Quick enough to do whenever the pixels are needed.
  Bitmap unpacked() const;
  // As of the unpacked one, whose pixels would take much memory for a moment.
  Bitmap scaled(int width, int height) const;

  // Gives the pixels in their order, so many at a time.
  class Reader;

 private:
  // Pixels in their order: so many of one colour, or of a colour each.
  struct Stretch {
    std::uint32_t length : 31;
    std::uint32_t isPlain : 1;
  };

  int columns = 0, rows = 0;
  std::uint64_t edition = 0;
  std::vector<Stretch> stretches;
  std::vector<Pixel> colors;
};

class PackedBitmap::Reader {
 public:
  explicit Reader(const PackedBitmap& bitmap) : stretch(bitmap.stretches.data()), color(bitmap.colors.data()) {}

  void read(Pixel* to, int count);

 private:
  const Stretch* stretch;
  const Pixel* color;
  std::uint32_t taken = 0;  // of the stretch
};

}  // namespace engine

// A picture prepared to be drawn in the world at any size.
#pragma once

#include "engine/draw/packed_bitmap.h"

#include <memory>
#include <vector>

namespace engine {

// Holds mipmap levels, so that a small figure is as clean as a large one and no slower.
class CardPicture {
 public:
  // One size of the picture, with a transparent edge of one pixel all round that smooths its outline.
  struct Level {
    // Length of the run of single-coloured blocks to each side, this one included; 0 if this block has several colours.
    // A block is a pixel with its neighbours on the right, below and diagonally between them.
    struct Plain {
      std::uint8_t left = 0, right = 0;
    };

    std::vector<Pixel> pixels;
    std::vector<Plain> plain;
    int stride = 0;
    float width = 0, height = 0;  // of the picture without the edge; fractional if an odd size was halved
    int columns = 0, rows = 0;

    const Pixel* at(int column, int row) const { return pixels.data() + (row + 1) * stride + column + 1; }
  };

  explicit CardPicture(const PackedBitmap& bitmap);
  // Returns the card picture of this bitmap, shared by all that show it.
  static std::shared_ptr<const CardPicture> of(const PackedBitmap& bitmap);

  int width() const { return levels_[0].columns; }
  int height() const { return levels_[0].rows; }
  float aspect() const { return float(width()) / float(height()); }
  // The level to use where one screen pixel spans this many pixels of the picture.
  const Level& levelFor(float pixelsPerStep) const;

 private:
  std::vector<Level> levels_;
};

// White pictures for particles and shadows, to be tinted.
namespace marks {
const CardPicture& disc();    // fades toward its rim
const CardPicture& shadow();  // a disc with a soft rim
const CardPicture& spark();   // a star with four thin rays
const CardPicture& scrap();   // torn paper
const CardPicture& drop();    // a falling drop
}  // namespace marks

}  // namespace engine

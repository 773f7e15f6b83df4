// Pictures brought to the size in which they are shown, made once for each.
#pragma once

#include "engine/draw/packed_bitmap.h"
#include "engine/draw/surface.h"

namespace engine {

struct PictureFit {
  int width = 0, height = 0;  // to be, in pixels
  PixelRect borders{};        // how many of the bitmap's pixels keep their shape on each side
  PixelRect fittedBorders{};  // and how many they become
  int flipped = 0, grey = 0;  // or 1

  bool operator==(const PictureFit&) const = default;
};
const Bitmap& fittedPicture(const PackedBitmap& bitmap, const PictureFit& fit);

// A size that is seen for one frame isn't worth the making. While a picture grows or shrinks, this gives it in its own
// size with a clear rim of one pixel, to be stretched as it is laid down; otherwise, none.
const Bitmap* pictureInMotion(const PackedBitmap& bitmap, const PictureFit& fit);

}  // namespace engine

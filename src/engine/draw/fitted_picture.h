// Pictures scaled to the size in which they are shown, and cached.
#pragma once

#include "engine/draw/packed_bitmap.h"
#include "engine/draw/surface.h"

namespace engine {

struct PictureFit {
  int width = 0, height = 0;  // target size in pixels
  PixelRect borders{};        // pixels of the bitmap on each side that aren't stretched
  PixelRect fittedBorders{};  // size of these borders in the result
  int flipped = 0, grey = 0;  // 0 or 1; no bools, because the cache's key must have no padding

  bool operator==(const PictureFit&) const = default;
};
const Bitmap& fittedPicture(const PackedBitmap& bitmap, const PictureFit& fit);

// Scaling a picture to a size that lasts for one frame isn't worth the time. While a picture grows or shrinks, this
// returns it in its own size with a transparent rim of one pixel, to be stretched when it is drawn. Returns nullptr
// otherwise, and always for small pictures, those with borders and those shrunk to less than half.
const Bitmap* pictureInMotion(const PackedBitmap& bitmap, const PictureFit& fit);

}  // namespace engine

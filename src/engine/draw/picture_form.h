// What a picture file says of itself. Reading that is harmless, whatever the file holds; its pixels are another matter
// (engine/opener/opener.h).
#pragma once

#include <string_view>

#include "engine/base/math.h"

namespace engine {

struct PictureForm {
  enum Kind { Png, Jpeg, Svg } kind;
  Vec2 size;  // as it is to be seen, in whole pixels
  // How a camera was held, as the photo says: which of its sides are the upper and the left one, from 1 to 8.
  int turn = 1;
  bool isForPrint = false;  // a photo in inks in place of lights

  // Throws what its author should know when it is no picture, doesn't tell its size, or is too large. A drawing has
  // `scale` pixels for each of its own.
  explicit PictureForm(std::string_view file, float scale = 1);
};

// Whole ones, at least one each way. Throws when no picture may be so large.
Vec2 pixelsOf(Vec2 size);

}  // namespace engine

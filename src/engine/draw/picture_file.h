// PNG and SVG files.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/base/math.h"

namespace engine {

// What a file says of itself, without its pixels. Throws what its author should know when it is no picture, doesn't
// tell its size, or is too large.
struct PictureForm {
  bool isDrawing;  // SVG
  Vec2 size;       // in whole pixels

  // A drawing has `scale` pixels for each of its own.
  explicit PictureForm(std::string_view file, float scale = 1);
};

// Whole ones, at least one each way. Throws when no picture may be so large.
Vec2 pixelsOf(Vec2 size);

// The colours already multiplied by the alpha, as 0xAARRGGBB, go into the room that it asks for. A drawing fits into
// the size given, others have their own. Throws what is wrong with the file.
void readPicture(std::string_view file, int width, int height,
                 const std::function<std::uint32_t*(int width, int height)>& roomFor);

}  // namespace engine

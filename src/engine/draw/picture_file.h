// PNG and SVG files. They come with the program or from the player's device, never from a server.
#pragma once

#include <string_view>

#include "engine/draw/bitmap.h"

namespace engine {

// What a file says of itself, without its pixels. Throws if it is no picture or doesn't tell its size.
struct PictureForm {
  bool isDrawing;  // SVG
  Vec2 size;       // in whole pixels

  // A drawing has `scale` pixels for each of its own.
  explicit PictureForm(std::string_view file, float scale = 1);
};

// Whole pixels, at least one each way.
Vec2 pixelsOf(Vec2 size);

// Drawings are scaled to fit the form's size, bitmaps keep their own. Throws what is wrong with the file.
Bitmap readPicture(std::string_view file, const PictureForm& form);

}  // namespace engine

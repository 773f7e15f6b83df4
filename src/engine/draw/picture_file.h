// PNG and SVG files. They never come from a third-party server, which only supplies data (engine/data/own_packages.h).
#pragma once

#include <string_view>

#include "engine/draw/bitmap.h"

namespace engine {

// What a file's header says of the picture. Throws if the file is neither a PNG nor an SVG, or has no size.
struct PictureForm {
  bool isDrawing;  // SVG
  Vec2 size;       // in whole pixels

  // `scale`: pixels for each unit of an SVG.
  explicit PictureForm(std::string_view file, float scale = 1);
};

// Rounds to whole pixels, at least one in each direction.
Vec2 pixelsOf(Vec2 size);

// SVGs are scaled to fit the form's size, bitmaps keep their own. Throws if the file is invalid.
Bitmap readPicture(std::string_view file, const PictureForm& form);

}  // namespace engine

// Turns PNG, JPEG and SVG files into pixels. The libraries that do so trust what they read: see engine/opener/opener.h.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace engine {

// The colours already multiplied by the alpha, as 0xAARRGGBB, go into the room that it asks for. A drawing fits into
// the size given, others have their own. Throws what is wrong with the file.
void readPicture(std::string_view file, int width, int height,
                 const std::function<std::uint32_t*(int width, int height)>& roomFor);

}  // namespace engine

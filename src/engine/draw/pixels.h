// Pictures as plain pixels: 0xAARRGGBB, the upper row first.
#pragma once

#include <cstdint>

namespace engine {

// A decoded picture whose colours are not multiplied by their alpha.
struct PixelView {
  const std::uint32_t* pixels = nullptr;
  int width = 0, height = 0;
};

// What is drawn into; `stride` is the number of pixels from one row to the next.
struct PixelTarget {
  std::uint32_t* pixels = nullptr;
  int width = 0, height = 0, stride = 0;

  std::uint32_t* row(int y) const { return pixels + std::ptrdiff_t(y) * stride; }
};

}  // namespace engine

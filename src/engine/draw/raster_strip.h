// Part of the raster: a strip of rows, painted by one thread.
#pragma once

#include "engine/draw/raster.h"

namespace engine {

struct Raster::Strip {
  // Buffers for painting, one set for each thread.
  struct Buffers {
    std::vector<float> depths;
    std::vector<char> isDepthClear;  // of each row
    std::vector<PixelRange> spans;   // the columns of a polygon in each row
  };

  Strip(const Raster& whole, PixelRange part, Buffers& own);

  void paint();

 private:
  void paint(const Thing& thing);
  void paint(const Face& face, PixelRange reach);
  void paint(const Picture& picture, PixelRange reach);
  // Stores the columns covered in each row in `spans`; polygons that share an edge neither overlap nor leave a gap.
  void trace(std::span<const Vec2> outline, PixelRange reach);
  PixelRange& span(int y) { return buffers_.spans[std::size_t(y - rows_.begin)]; }
  Pixel* pixels(int y) const { return raster_.pixels_ + std::ptrdiff_t(y) * raster_.width_; }
  float* depths(int y);

  const Raster& raster_;
  const PixelRange rows_;
  Buffers& buffers_;
};

// The first pixel whose centre lies at or beyond an edge.
inline int firstBeyond(float edge) {
  const float position = edge - 0.5f;
  const int whole = int(position);
  return whole + (float(whole) < position);
}

}  // namespace engine

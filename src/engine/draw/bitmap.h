// Pictures in memory. Rows and coordinates count from the upper left, as in picture files.
#pragma once

#include "engine/base/math.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// 0xAARRGGBB, the colours already multiplied by the alpha: so filters and edges stay clean and blending is quick.
using Pixel = std::uint32_t;
Pixel toPixel(Color color);
Color toColor(Pixel pixel);

class Bitmap {
 public:
  Bitmap() = default;
  Bitmap(int width, int height, Color fill = {0, 0, 0, 0});

  int width() const { return columns_; }
  int height() const { return rows_; }
  bool empty() const { return data_.empty(); }
  // Equal stamps mean equal content, also of copies; every edit gives a new one.
  std::uint64_t stamp() const { return edition_; }

  std::span<const Pixel> pixels() const { return data_; }
  std::span<Pixel> edit();
  // Makes it a clear one of this size, in the memory that it has if that is enough.
  void renew(int width, int height);

  // Outside the picture lies nothing: reading gives no colour, writing has no effect.
  Color at(int x, int y) const;
  void set(int x, int y, Color color);
  // Smoothly between pixels; u and v run from 0 to 1 across the picture.
  Color sample(float u, float v) const;

  // The part that lies inside the picture.
  Bitmap cropped(int x, int y, int width, int height) const;
  Bitmap scaled(int width, int height) const;
  // Without smoothing: larger pixels stay blocks.
  Bitmap scaledInBlocks(int width, int height) const;

 private:
  int columns_ = 0, rows_ = 0;
  std::uint64_t edition_ = 0;
  std::vector<Pixel> data_;
};

// PNG or SVG; the latter is drawn at `svgScale` times its own size. Bad bytes give none and a line in the log,
// which names the picture as `name`.
std::optional<Bitmap> decodePicture(std::string_view bytes, std::string_view name, float svgScale = 1);
std::string encodePng(const Bitmap& bitmap);

// Puts a paper edge round everything that is drawn in the bitmap, which grows by the edge's width (in pixels, rounded
// up) on every side.
Bitmap withCutoutEdge(const Bitmap& bitmap, float width, Color color = Color::rgb(0xFBF4E2));

}  // namespace engine

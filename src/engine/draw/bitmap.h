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

// 0xAARRGGBB with premultiplied alpha, so that filters and edges stay clean and blending is fast.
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
  // Equal stamps mean equal content, also of copies; every edit changes the stamp.
  std::uint64_t stamp() const { return edition_; }

  std::span<const Pixel> pixels() const { return data_; }
  std::span<Pixel> edit();
  // Resizes the bitmap and makes it transparent; reuses its memory if that is large enough.
  void resizeAndClear(int width, int height);

  // Outside the picture, reading returns transparent and writing has no effect.
  Color at(int x, int y) const;
  void set(int x, int y, Color color);

  // Returns the part of the rectangle that lies inside the picture.
  Bitmap cropped(int x, int y, int width, int height) const;
  Bitmap scaled(int width, int height) const;
  // Scales without smoothing: enlarged pixels stay blocks.
  Bitmap scaledInBlocks(int width, int height) const;

 private:
  int columns_ = 0, rows_ = 0;
  std::uint64_t edition_ = 0;
  std::vector<Pixel> data_;
};

// Decodes a PNG or an SVG; the latter is drawn at `svgScale` times its own size. If the bytes are invalid, logs an
// error with `name` and returns nullopt.
std::optional<Bitmap> decodePicture(std::string_view bytes, std::string_view name, float svgScale = 1);
std::string encodePng(const Bitmap& bitmap);

// Returns the picture with a paper edge round everything that is drawn in it. It is larger by the edge's width
// (in pixels, rounded up) on every side.
Bitmap withCutoutEdge(const Bitmap& bitmap, float width, Color color = Color::rgb(0xFBF4E2));

}  // namespace engine

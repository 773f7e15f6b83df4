#include "engine/draw/bitmap.h"

#include "engine/base/log.h"
#include "engine/draw/blend.h"
#include "engine/draw/mask.h"
#include "engine/draw/picture_file.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <atomic>
#include <memory>

namespace engine {

namespace {

std::uint64_t nextStamp() {
  static std::atomic<std::uint64_t> last = 0;
  return ++last;
}

int rounded(float value) { return int(std::lround(value)); }

struct SurfaceFree {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceFree>;

Pixel divided(Pixel pixel) {
  const std::uint32_t alpha = pixel >> 24;
  if (alpha == 0 || alpha == 255) return pixel;
  const auto channel = [&](int shift) {
    return std::min(((pixel >> shift & 255) * 255 + alpha / 2) / alpha, 255u) << shift;
  };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
}

// Warns about SVG elements that the library ignores, so that the author learns why something is missing.
void warnAboutIgnoredElements(std::string_view drawing, std::string_view name) {
  for (const std::string_view tag : {"<text", "<image", "<use", "<filter", "<clipPath", "<mask", "<pattern"})
    if (drawing.find(tag) != drawing.npos)
      logWarning("picture " + std::string(name) + " is drawn without its " + std::string(tag) + ">");
}

}  // namespace

Pixel toPixel(Color color) {
  const float alpha = clamp01(color.a);
  const auto channel = [](float share) { return std::uint32_t(rounded(clamp01(share) * 255)); };
  return channel(alpha) << 24 | channel(clamp01(color.r) * alpha) << 16 | channel(clamp01(color.g) * alpha) << 8 |
         channel(clamp01(color.b) * alpha);
}

Color toColor(Pixel pixel) {
  if (pixel >> 24 == 0) return {0, 0, 0, 0};
  return Color::rgb(divided(pixel) & 0xFFFFFF, float(pixel >> 24) / 255);
}

Bitmap::Bitmap(int width, int height, Color fill)
    : columns_(std::max(width, 0)),
      rows_(std::max(height, 0)),
      edition_(nextStamp()),
      data_(std::size_t(columns_) * std::size_t(rows_), toPixel(fill)) {}

std::span<Pixel> Bitmap::edit() {
  edition_ = nextStamp();
  return data_;
}

void Bitmap::resizeAndClear(int width, int height) {
  columns_ = std::max(width, 0);
  rows_ = std::max(height, 0);
  const std::size_t count = std::size_t(columns_) * std::size_t(rows_);
  data_.clear();
  if (count > data_.capacity()) data_.reserve(count + count / 2);  // spare capacity, as the bitmap may grow further
  data_.resize(count);
  edition_ = nextStamp();
}

Color Bitmap::at(int x, int y) const {
  if (x < 0 || y < 0 || x >= columns_ || y >= rows_) return {0, 0, 0, 0};
  return toColor(data_[std::size_t(y) * std::size_t(columns_) + std::size_t(x)]);
}

void Bitmap::set(int x, int y, Color color) {
  if (x < 0 || y < 0 || x >= columns_ || y >= rows_) return;
  edit()[std::size_t(y) * std::size_t(columns_) + std::size_t(x)] = toPixel(color);
}

Bitmap Bitmap::cropped(int x, int y, int width, int height) const {
  const int left = std::clamp(x, 0, columns_), right = std::clamp(x + width, left, columns_);
  const int upper = std::clamp(y, 0, rows_), lower = std::clamp(y + height, upper, rows_);
  Bitmap part(right - left, lower - upper);
  for (int row = 0; row < part.rows_; ++row)
    std::copy_n(data_.begin() + std::ptrdiff_t(upper + row) * columns_ + left, part.columns_,
                part.data_.begin() + std::ptrdiff_t(row) * part.columns_);
  return part;
}

std::optional<Bitmap> decodePicture(std::string_view bytes, std::string_view name, float svgScale) {
  try {
    const PictureForm form(bytes, svgScale);
    if (form.isDrawing) warnAboutIgnoredElements(bytes, name);
    return readPicture(bytes, form);
  } catch (const std::exception& problem) {
    logError("picture " + std::string(name) + " can't be read: " + problem.what());
    return std::nullopt;
  }
}

std::string encodePng(const Bitmap& bitmap) {
  if (bitmap.empty()) return {};
  std::vector<Pixel> plain(bitmap.pixels().size());
  std::ranges::transform(bitmap.pixels(), plain.begin(), divided);
  const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(plain.data(), bitmap.width(), bitmap.height(), 32,
                                                           bitmap.width() * 4, SDL_PIXELFORMAT_ARGB8888));
  std::string bytes;
  SDL_RWops* out = SDL_AllocRW();
  out->hidden.unknown.data1 = &bytes;
  out->write = [](SDL_RWops* to, const void* from, std::size_t size, std::size_t count) {
    static_cast<std::string*>(to->hidden.unknown.data1)->append(static_cast<const char*>(from), size * count);
    return count;
  };
  IMG_SavePNG_RW(surface.get(), out, 0);
  SDL_FreeRW(out);
  return bytes;
}

Bitmap withCutoutEdge(const Bitmap& bitmap, float width, Color color) {
  Mask shape(bitmap.width(), bitmap.height());
  std::ranges::transform(bitmap.pixels(), shape.coverage.begin(), [](Pixel pixel) { return pixel >> 24; });
  const Mask edge = grown(shape, width);
  const int margin = marginFor(width);

  Bitmap result(edge.width, edge.height);
  const Rows<Pixel> to{result.edit().data(), edge.width};
  blendCoverage(to, {edge.coverage.data(), edge.width}, edge.width, edge.height, toPixel(color));
  blend({to.first + margin * edge.width + margin, edge.width}, {bitmap.pixels().data(), bitmap.width()}, bitmap.width(),
        bitmap.height());
  return result;
}

}  // namespace engine

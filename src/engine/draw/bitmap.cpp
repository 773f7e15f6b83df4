#include "engine/draw/bitmap.h"

#include "engine/base/budget.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/draw/blend.h"
#include "engine/draw/drawing_cost.h"
#include "engine/draw/mask.h"

#include <SDL2/SDL_image.h>

#include <atomic>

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

Surface loadDrawing(std::string_view bytes, Vec2 size) {
  if (const std::string_view reason = costOf(bytes, size.x * size.y).excess(); !reason.empty())
    return SDL_SetError("%s", std::string(reason).c_str()), nullptr;
  SDL_RWops* const stream = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
  Surface drawn(IMG_LoadSizedSVG_RW(stream, std::max(rounded(size.x), 1), std::max(rounded(size.y), 1)));
  SDL_RWclose(stream);
  return drawn;
}

// Of so many bytes, the highest first; 0 beyond the end.
unsigned numberAt(std::string_view bytes, std::size_t at, std::size_t count) {
  unsigned number = 0;
  for (std::size_t i = at; i < at + count; ++i)
    number = number << 8 | (i < bytes.size() ? static_cast<unsigned char>(bytes[i]) : 0);
  return number;
}

std::optional<Vec2> sizeOfPng(std::string_view bytes) {
  if (bytes.size() < 24 || bytes.substr(12, 4) != "IHDR") return {};
  return Vec2(numberAt(bytes, 16, 4), numberAt(bytes, 20, 4));
}

// It stands in the frame's header, behind segments of any number.
std::optional<Vec2> sizeOfJpeg(std::string_view bytes) {
  if (!bytes.starts_with("\xFF\xD8")) return {};
  for (std::size_t at = 2; at + 9 <= bytes.size() && numberAt(bytes, at, 1) == 0xFF;) {
    const unsigned kind = numberAt(bytes, at + 1, 1);
    const bool isFrame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
    if (isFrame) return Vec2(numberAt(bytes, at + 7, 2), numberAt(bytes, at + 5, 2));
    at += kind == 0xFF ? 1 : 2 + numberAt(bytes, at + 2, 2);
  }
  return {};
}

// Each has a header whose length fits its number of colours. Phones hang films behind their photos, where the same
// mark can stand anywhere.
int scansOfJpeg(std::string_view bytes) {
  constexpr std::string_view mark = "\xFF\xDA";
  int scans = 0;
  for (std::size_t at = bytes.find(mark); at != bytes.npos; at = bytes.find(mark, at + 2))
    scans += numberAt(bytes, at + 2, 2) == 6 + 2 * numberAt(bytes, at + 4, 1);
  return scans;
}

// Words that come with a picture, which the library unpacks as well.
int notesOfPng(std::string_view bytes) {
  int notes = 0;
  for (const std::string_view kind : {"zTXt", "iTXt"})
    for (std::size_t at = bytes.find(kind); at != bytes.npos; at = bytes.find(kind, at + 1)) ++notes;
  return notes;
}

// Only what tells its size beforehand is decoded.
Surface load(std::string_view bytes, float svgScale) {
  const std::optional<Vec2> drawing = statedSize(bytes);
  const bool isPng = bytes.starts_with("\x89PNG");
  const std::optional<Vec2> photo = isPng ? sizeOfPng(bytes) : sizeOfJpeg(bytes);
  if (!drawing && !photo) return SDL_SetError("neither PNG nor JPEG, nor an SVG with its size"), nullptr;
  const Vec2 size = drawing ? *drawing * svgScale : *photo;
  if (size.x * size.y > budget::pixels) return SDL_SetError("it is too large"), nullptr;
  if (drawing) return loadDrawing(bytes, size);
  if (!isPng && scansOfJpeg(bytes) > budget::scans) return SDL_SetError("it is painted over too often"), nullptr;
  if (isPng && notesOfPng(bytes) > budget::notes) return SDL_SetError("it has too many notes"), nullptr;
  return Surface(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
}

Pixel multiplied(Pixel plain) {
  const std::uint32_t alpha = plain >> 24;
  return (plain & 0xFF000000) | (faded(plain, alpha + (alpha >> 7)) & 0xFFFFFF);
}

Pixel divided(Pixel pixel) {
  const std::uint32_t alpha = pixel >> 24;
  if (alpha == 0 || alpha == 255) return pixel;
  const auto channel = [&](int shift) {
    return std::min(((pixel >> shift & 255) * 255 + alpha / 2) / alpha, 255u) << shift;
  };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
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
    : columns(std::max(width, 0)),
      rows(std::max(height, 0)),
      edition(nextStamp()),
      data(std::size_t(columns) * std::size_t(rows), toPixel(fill)) {}

std::span<Pixel> Bitmap::edit() {
  edition = nextStamp();
  return data;
}

void Bitmap::renew(int width, int height) {
  columns = std::max(width, 0);
  rows = std::max(height, 0);
  const std::size_t count = std::size_t(columns) * std::size_t(rows);
  data.clear();
  if (count > data.capacity()) data.reserve(count + count / 2);  // it may go on growing
  data.resize(count);
  edition = nextStamp();
}

Color Bitmap::at(int x, int y) const {
  if (x < 0 || y < 0 || x >= columns || y >= rows) return {0, 0, 0, 0};
  return toColor(data[std::size_t(y) * std::size_t(columns) + std::size_t(x)]);
}

void Bitmap::set(int x, int y, Color color) {
  if (x < 0 || y < 0 || x >= columns || y >= rows) return;
  edit()[std::size_t(y) * std::size_t(columns) + std::size_t(x)] = toPixel(color);
}

Color Bitmap::sample(float u, float v) const {
  if (empty()) return {0, 0, 0, 0};
  const float x = std::clamp(u * float(columns) - 0.5f, 0.f, float(columns - 1));
  const float y = std::clamp(v * float(rows) - 0.5f, 0.f, float(rows - 1));
  const int left = int(x), upper = int(y);
  const int right = std::min(left + 1, columns - 1), lower = std::min(upper + 1, rows - 1);
  const float shareX = x - float(left), shareY = y - float(upper);

  std::array<float, 4> sum{};
  const auto add = [&](int column, int row, float share) {
    const Pixel pixel = data[std::size_t(row) * std::size_t(columns) + std::size_t(column)];
    for (std::size_t i = 0; i < 4; ++i) sum[i] += float(pixel >> (8 * i) & 255) * share;
  };
  add(left, upper, (1 - shareX) * (1 - shareY));
  add(right, upper, shareX * (1 - shareY));
  add(left, lower, (1 - shareX) * shareY);
  add(right, lower, shareX * shareY);

  const float alpha = sum[3];
  if (alpha <= 0) return {0, 0, 0, 0};
  return {sum[2] / alpha, sum[1] / alpha, sum[0] / alpha, alpha / 255};
}

Bitmap Bitmap::cropped(int x, int y, int width, int height) const {
  const int left = std::clamp(x, 0, columns), right = std::clamp(x + width, left, columns);
  const int upper = std::clamp(y, 0, rows), lower = std::clamp(y + height, upper, rows);
  Bitmap part(right - left, lower - upper);
  for (int row = 0; row < part.rows; ++row)
    std::copy_n(data.begin() + std::ptrdiff_t(upper + row) * columns + left, part.columns,
                part.data.begin() + std::ptrdiff_t(row) * part.columns);
  return part;
}

std::optional<Vec2> statedSize(std::string_view bytes) {
  if (bytes.starts_with("<?xml")) bytes.remove_prefix(std::min(bytes.find("<svg"), bytes.size()));
  if (!bytes.starts_with("<svg")) return {};
  const std::string_view tag = bytes.substr(0, bytes.find('>'));
  const auto number = [tag](std::string_view start) -> std::optional<int> {
    const std::size_t at = tag.find(start);
    if (at == tag.npos) return {};
    const std::string_view value = tag.substr(at + start.size());
    return parseInt(value.substr(0, value.find('"')));
  };
  const std::optional<int> width = number(" width=\""), height = number(" height=\"");
  if (width <= 0 || height <= 0) return {};
  return Vec2(*width, *height);
}

std::optional<Bitmap> decodePicture(std::string_view bytes, std::string_view name, float svgScale) {
  const Surface loaded = load(bytes, svgScale);
  if (!loaded) {
    logError("picture " + std::string(name) + " can't be read: " + (bytes.empty() ? "no bytes" : SDL_GetError()));
    return std::nullopt;
  }
  Bitmap bitmap(loaded->w, loaded->h);
  const std::span<Pixel> pixels = bitmap.edit();
  const Surface target(SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), loaded->w, loaded->h, 32, loaded->w * 4,
                                                          SDL_PIXELFORMAT_ARGB8888));
  SDL_SetSurfaceBlendMode(loaded.get(), SDL_BLENDMODE_NONE);
  SDL_BlitSurface(loaded.get(), nullptr, target.get(), nullptr);
  std::ranges::transform(pixels, pixels.begin(), multiplied);
  return bitmap;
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

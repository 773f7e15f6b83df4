#include "engine/draw/picture_file.h"

#include <SDL2/SDL_image.h>
#include <endian.h>
#include <malloc.h>

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <stdexcept>

#include "engine/draw/blend.h"

namespace engine {

namespace {

// SDL_image reads memory that it has never written when it draws dashed lines, and they come out differently each time.
// So SDL gets cleared memory.
void* allocate(std::size_t bytes) { return std::calloc(1, bytes); }
void* reallocate(void* memory, std::size_t bytes) {
  const std::size_t before = malloc_usable_size(memory);
  char* const grown = static_cast<char*>(std::realloc(memory, bytes));
  const std::size_t after = malloc_usable_size(grown);
  if (after > before) std::memset(grown + before, 0, after - before);
  return grown;
}
[[maybe_unused]] const int cleared = SDL_SetMemoryFunctions(allocate, std::calloc, reallocate, std::free);

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Vec2 sizeOfPng(std::string_view file) {
  constexpr std::size_t at = 16;
  std::uint32_t sides[2] = {};
  if (file.size() > at) file.copy(reinterpret_cast<char*>(sides), sizeof sides, at);
  return Vec2(be32toh(sides[0]), be32toh(sides[1]));
}

Vec2 sizeOfDrawing(std::string_view file) {
  file.remove_prefix(std::min(file.find("<svg"), file.size()));
  const std::string_view tag = file.substr(0, file.find('>'));
  const auto numberBehind = [tag](std::string_view name) {
    const std::size_t at = tag.find(name);
    float number = 0;
    if (at != tag.npos) std::from_chars(tag.data() + at + name.size(), tag.data() + tag.size(), number);
    return number;
  };
  return Vec2(numberBehind(" width=\""), numberBehind(" height=\""));
}

Pixel multiplied(Pixel plain) {
  const std::uint32_t alpha = plain >> 24;
  return (plain & 0xFF000000) | (faded(plain, alpha + (alpha >> 7)) & 0xFFFFFF);
}

}  // namespace

PictureForm::PictureForm(std::string_view file, float scale) : isDrawing(!file.starts_with("\x89PNG")) {
  const Vec2 sides = isDrawing ? sizeOfDrawing(file) * scale : sizeOfPng(file);
  if (!(sides.x > 0 && sides.y > 0))
    throw std::runtime_error("it is neither a PNG nor an SVG with its width and height in pixels");
  size = pixelsOf(sides);
}

Vec2 pixelsOf(Vec2 size) { return glm::max(glm::round(size), Vec2(1)); }

Bitmap readPicture(std::string_view file, const PictureForm& form) {
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> stream(SDL_RWFromConstMem(file.data(), int(file.size())),
                                                                  SDL_RWclose);
  const Surface loaded(form.isDrawing ? IMG_LoadSizedSVG_RW(stream.get(), int(form.size.x), int(form.size.y))
                                      : IMG_LoadPNG_RW(stream.get()),
                       SDL_FreeSurface);
  const Surface plain(loaded ? SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0) : nullptr,
                      SDL_FreeSurface);
  if (!plain) throw std::runtime_error(SDL_GetError());
  const auto* const pixels = static_cast<const Pixel*>(plain->pixels);
  Bitmap bitmap(plain->w, plain->h);
  std::transform(pixels, pixels + std::ptrdiff_t(plain->w) * plain->h, bitmap.edit().data(), multiplied);
  return bitmap;
}

}  // namespace engine

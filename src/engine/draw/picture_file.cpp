#include "engine/draw/picture_file.h"

#include <SDL2/SDL_image.h>
#include <endian.h>

#include <algorithm>
#include <charconv>
#include <memory>
#include <stdexcept>

#include "engine/base/budget.h"
#include "engine/draw/blend.h"

namespace engine {

namespace {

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

Vec2 pixelsOf(Vec2 size) {
  const Vec2 pixels = glm::max(glm::round(size), Vec2(1));
  const bool isWithin = pixels.x <= budget::side && pixels.y <= budget::side && pixels.x * pixels.y <= budget::pixels;
  return isWithin ? pixels : throw std::runtime_error("it is too large");
}

void readPicture(std::string_view file, int width, int height, const std::function<Pixel*(int, int)>& roomFor) {
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> stream(SDL_RWFromConstMem(file.data(), int(file.size())),
                                                                  SDL_RWclose);
  const Surface loaded(
      PictureForm(file).isDrawing ? IMG_LoadSizedSVG_RW(stream.get(), width, height) : IMG_LoadPNG_RW(stream.get()),
      SDL_FreeSurface);
  const Surface plain(loaded ? SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0) : nullptr,
                      SDL_FreeSurface);
  if (!plain) throw std::runtime_error(SDL_GetError());
  const auto* const pixels = static_cast<const Pixel*>(plain->pixels);
  std::transform(pixels, pixels + std::ptrdiff_t(plain->w) * plain->h, roomFor(plain->w, plain->h), multiplied);
}

}  // namespace engine

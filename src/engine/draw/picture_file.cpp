#include "engine/draw/picture_file.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/draw/blend.h"
#include "engine/draw/picture_form.h"

namespace engine {

namespace {

struct Free {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, Free>;

Surface load(std::string_view file, PictureForm::Kind kind, int width, int height) {
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> stream(SDL_RWFromConstMem(file.data(), int(file.size())),
                                                                  SDL_RWclose);
  Surface loaded(kind == PictureForm::Png    ? IMG_LoadPNG_RW(stream.get())
                 : kind == PictureForm::Jpeg ? IMG_LoadJPG_RW(stream.get())
                                             : IMG_LoadSizedSVG_RW(stream.get(), width, height));
  return loaded ? std::move(loaded) : throw std::runtime_error(SDL_GetError());
}

// Some programs wrap a <style> into marks that the library takes for a tag.
std::string unwrapped(std::string_view drawing) {
  std::string plain(drawing);
  for (const std::string_view mark : {"<![CDATA[", "]]>"})
    for (std::size_t at = 0; (at = plain.find(mark, at)) != plain.npos;)
      plain.replace(at, mark.size(), mark.size(), ' ');
  return plain;
}

// One shade of a grey PNG can be clear. The library takes all of them for other colours then, so it doesn't hear of it.
std::optional<Pixel> takeClearShade(std::string& png) {
  constexpr std::size_t depth = 24, color = 25, firstPart = 33, aroundAPart = 12;
  const auto number = [&png](std::size_t at, std::size_t count) {
    std::size_t sum = 0;
    for (const char byte : std::string_view(png).substr(at, count)) sum = sum << 8 | std::uint8_t(byte);
    return sum;
  };
  if (png.size() < firstPart || png[color] != 0) return {};
  for (std::size_t at = firstPart; at + aroundAPart < png.size(); at += aroundAPart + number(at, 4)) {
    if (png.compare(at + 4, 4, "tRNS") != 0) continue;
    const std::size_t bits = std::clamp<std::size_t>(number(depth, 1), 1, 16), shade = number(at + 8, 2);
    png.erase(at, aroundAPart + number(at, 4));
    return 0xFF000000 | Pixel(bits == 16 ? shade >> 8 : shade * 255 / ((1u << bits) - 1)) * 0x010101;
  }
  return {};
}

// Programs for print write how much light each ink lets through, the black one last.
void turnInksIntoLight(SDL_Surface& surface) {
  for (int y = 0; y < surface.h; ++y) {
    std::uint8_t* ink = static_cast<std::uint8_t*>(surface.pixels) + y * surface.pitch;
    for (int x = 0; x < surface.w; ++x, ink += 4) {
      const std::uint8_t light[] = {ink[2], ink[1], ink[0]};
      std::ranges::transform(light, ink, [black = ink[3]](int color) { return std::uint8_t(color * black / 255); });
      ink[3] = 255;
    }
  }
}

Pixel multiplied(Pixel plain) {
  const std::uint32_t alpha = plain >> 24;
  return (plain & 0xFF000000) | (faded(plain, alpha + (alpha >> 7)) & 0xFFFFFF);
}

// `turn` as in PictureForm.
void copyUpright(const Pixel* from, int width, int height, int turn, Pixel* to) {
  const bool isOnItsSide = turn >= 5, isFromRight = turn == 2 || turn == 3 || turn >= 7;
  const bool isFromBelow = turn == 3 || turn == 4 || turn == 6 || turn == 7;
  const std::ptrdiff_t right = isFromRight ? -1 : 1, down = isFromBelow ? -width : width;
  from += (isFromRight ? width - 1 : 0) + std::ptrdiff_t(isFromBelow ? height - 1 : 0) * width;
  for (int y = 0; y < (isOnItsSide ? width : height); ++y)
    for (int x = 0; x < (isOnItsSide ? height : width); ++x)
      *to++ = from[(isOnItsSide ? y : x) * right + (isOnItsSide ? x : y) * down];
}

}  // namespace

void readPicture(std::string_view file, int width, int height, const std::function<Pixel*(int, int)>& roomFor) {
  const PictureForm form(file);
  std::string own = form.kind == PictureForm::Svg ? unwrapped(file) : std::string(file);
  const std::optional<Pixel> clear = form.kind == PictureForm::Png ? takeClearShade(own) : std::nullopt;
  const Surface loaded = load(own, form.kind, width, height);
  if (form.isForPrint && loaded->format->BytesPerPixel == 4) turnInksIntoLight(*loaded);
  const int columns = loaded->w, rows = loaded->h;
  const std::size_t count = std::size_t(columns) * std::size_t(rows);
  std::vector<Pixel> lying(form.turn == 1 ? 0 : count);
  Pixel* const room = form.turn < 5 ? roomFor(columns, rows) : roomFor(rows, columns);
  Pixel* const pixels = form.turn == 1 ? room : lying.data();

  const Surface target(
      SDL_CreateRGBSurfaceWithFormatFrom(pixels, columns, rows, 32, columns * 4, SDL_PIXELFORMAT_ARGB8888));
  SDL_SetSurfaceBlendMode(loaded.get(), SDL_BLENDMODE_NONE);
  std::fill_n(pixels, count, Pixel());  // where the file has its one see-through colour, nothing is written
  SDL_BlitSurface(loaded.get(), nullptr, target.get(), nullptr);
  if (clear) std::replace(pixels, pixels + count, *clear, Pixel());
  std::transform(pixels, pixels + count, pixels, multiplied);
  if (form.turn != 1) copyUpright(pixels, columns, rows, form.turn, room);
}

}  // namespace engine

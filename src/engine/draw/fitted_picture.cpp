#include "engine/draw/fitted_picture.h"

#include "engine/draw/bounded_cache.h"

namespace engine {

namespace {

constexpr std::size_t pictureBytes = 16 << 20, movingBytes = 4 << 20;
constexpr int smallPicture = 100;  // pixels; pictures up to this width and height are scaled fast enough in every frame

struct Key {
  std::uint64_t stamp;
  PictureFit fit;

  bool operator==(const Key&) const = default;
};

Bitmap crop(const Bitmap& bitmap, PixelRect part) {
  return bitmap.cropped(part.left, part.top, part.width(), part.height());
}

// Corners keep their shape, edges are stretched one way, the middle both.
Bitmap scaleWithBorders(const Bitmap& bitmap, const PictureFit& fit) {
  const std::array fromX{0, fit.borders.left, bitmap.width() - fit.borders.right, bitmap.width()};
  const std::array fromY{0, fit.borders.top, bitmap.height() - fit.borders.bottom, bitmap.height()};
  const std::array toX{0, fit.fittedBorders.left, fit.width - fit.fittedBorders.right, fit.width};
  const std::array toY{0, fit.fittedBorders.top, fit.height - fit.fittedBorders.bottom, fit.height};
  Bitmap result(fit.width, fit.height);
  const Surface surface(result);
  for (std::size_t row = 0; row < 3; ++row)
    for (std::size_t column = 0; column < 3; ++column) {
      const Bitmap part = crop(bitmap, {fromX[column], fromY[row], fromX[column + 1], fromY[row + 1]});
      put(surface, part.scaled(toX[column + 1] - toX[column], toY[row + 1] - toY[row]), toX[column], toY[row]);
    }
  return result;
}

void turnGrey(std::span<Pixel> pixels) {
  for (Pixel& pixel : pixels) {
    const std::uint32_t light = ((pixel >> 16 & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel & 255) * 29) >> 8;
    pixel = (pixel & 0xFF000000) | light * 0x010101;
  }
}

Bitmap fitted(const PackedBitmap& bitmap, const PictureFit& fit) {
  const Bitmap whole = bitmap.unpacked();
  Bitmap result = fit.borders == PixelRect() ? whole.scaled(fit.width, fit.height) : scaleWithBorders(whole, fit);
  if (result.empty()) return result;
  const std::span<Pixel> pixels = result.edit();
  if (fit.grey) turnGrey(pixels);
  if (fit.flipped)
    for (auto row = pixels.begin(); row != pixels.end(); row += fit.width) std::reverse(row, row + fit.width);
  return result;
}

BoundedCache<Key, Bitmap>& pictures() {
  static BoundedCache<Key, Bitmap> all(pictureBytes);
  return all;
}

std::size_t bytesOf(const Bitmap& bitmap) { return bitmap.pixels().size_bytes(); }

// Pictures that the current and the previous frame requested in sizes that weren't cached.
class Missed {
 public:
  // Adds a request. Returns whether the previous frame requested the picture in other sizes that weren't cached, but
  // not in this one.
  bool isInMotion(const Key& key) {
    if (frame_ != framesBegun) {
      before_ = std::exchange(now_, {});
      if (frame_ + 1 != framesBegun) before_.clear();
      frame_ = framesBegun;
    }
    now_.push_back(key);
    return std::ranges::count(before_, key.stamp, &Key::stamp) > 0 && std::ranges::count(before_, key) == 0;
  }

 private:
  std::vector<Key> before_, now_;
  int frame_ = 0;
};

Bitmap withClearRim(const Bitmap& bitmap) {
  Bitmap result(bitmap.width() + 2, bitmap.height() + 2);
  put(Surface(result), bitmap, 1, 1);
  return result;
}

}  // namespace

const Bitmap& fittedPicture(const PackedBitmap& bitmap, const PictureFit& fit) {
  return pictures().get({bitmap.stamp(), fit}, [&] { return fitted(bitmap, fit); }, bytesOf);
}

const Bitmap* pictureInMotion(const PackedBitmap& bitmap, const PictureFit& fit) {
  static Missed missed;
  static BoundedCache<Key, Bitmap> moving(movingBytes);
  const int width = bitmap.width(), height = bitmap.height();
  const bool isSmall = std::max(fit.width, fit.height) <= smallPicture;
  // Shrunk to less than half its size, the picture would skip pixels.
  const bool isLarger = fit.width * 2 >= width && fit.height * 2 >= height;
  if (isSmall || !isLarger || fit.borders != PixelRect()) return nullptr;
  const Key key{bitmap.stamp(), fit};
  if (pictures().has(key) || !missed.isInMotion(key)) return nullptr;
  PictureFit own = fit;
  own.width = width;
  own.height = height;
  return &moving.get({bitmap.stamp(), own}, [&] { return withClearRim(fitted(bitmap, own)); }, bytesOf);
}

}  // namespace engine

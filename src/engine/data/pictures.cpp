#include "engine/data/pictures.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/record_asset.h"

namespace engine {

REGISTER_ASSET(Texture, "svg", "png", "jpg")
REGISTER_ASSET(Sprite, "svg", "png", "jpg", "crop")
REGISTER_ASSET(TextAsset, "txt", "csv", "json")

namespace {

// In units; a little finer than a figure's own lines.
constexpr float cutoutEdge = 3;

// What is made by code has no bank to keep it.
template <class Asset>
std::vector<std::unique_ptr<Asset>> kept;

template <class Asset>
Ref<Asset> keep(std::string name, Bitmap bitmap) {
  Asset& asset = *kept<Asset>.emplace_back(std::make_unique<Asset>());
  asset.name = std::move(name);
  asset.bitmap = std::move(bitmap);
  return asset;
}

template <class Asset>
void drop(const Ref<Asset>& asset) {
  std::erase_if(kept<Asset>, [&asset](const auto& own) { return own.get() == asset.get(); });
}

template <class Asset>
std::unique_ptr<Asset> picture(std::string_view bytes, const std::string& path) {
  std::optional<Bitmap> bitmap = decodePicture(bytes, path, pixelsPerUnit);
  if (!bitmap) return nullptr;
  auto asset = std::make_unique<Asset>();
  asset->name = lastPart(path);
  asset->bitmap = std::move(*bitmap);
  return asset;
}

// A window onto another picture, in its units: a face is drawn once, on its figure.
struct Crop {
  std::string picture;
  float x = 0, y = 0, width = 0, height = 0;
  FIELDS(picture, x, y, width, height)
};

std::unique_ptr<Sprite> croppedSprite(std::string_view bytes, const std::string& path) {
  const std::unique_ptr<Crop> crop = readRecordAsset<Crop>(bytes, path);
  if (!crop) return nullptr;
  const Ref<Sprite> whole = findAsset<Sprite>(crop->picture);
  if (!whole) {
    logError(path + ": no picture " + crop->picture);
    return nullptr;
  }
  const Bitmap& figure = whole->cutout();
  const int edge = (figure.width() - whole->bitmap.width()) / 2;
  const auto pixels = [&](float units) { return int(std::lround(units * whole->scale)); };
  auto sprite = std::make_unique<Sprite>();
  sprite->name = lastPart(path);
  sprite->scale = whole->scale;
  sprite->bitmap =
      figure.cropped(pixels(crop->x) + edge, pixels(crop->y) + edge, pixels(crop->width), pixels(crop->height));
  return sprite;
}

}  // namespace

std::unique_ptr<Texture> Texture::read(std::string_view bytes, const std::string& path) {
  return picture<Texture>(bytes, path);
}

std::unique_ptr<Sprite> Sprite::read(std::string_view bytes, const std::string& path) {
  if (bytes.starts_with('{')) return croppedSprite(bytes, path);
  std::unique_ptr<Sprite> sprite = picture<Sprite>(bytes, path);
  const bool drawing = !bytes.starts_with("\x89PNG") && !bytes.starts_with("\xFF\xD8");
  if (sprite && drawing) sprite->scale = pixelsPerUnit;
  return sprite;
}

const Bitmap& Sprite::cutout() {
  if (cutout_.empty() && !bitmap.empty()) cutout_ = withCutoutEdge(bitmap, cutoutEdge * scale);
  return cutout_;
}

std::unique_ptr<TextAsset> TextAsset::read(std::string_view bytes, const std::string& path) {
  auto asset = std::make_unique<TextAsset>();
  asset->name = lastPart(path);
  asset->text = bytes.starts_with("\xEF\xBB\xBF") ? bytes.substr(3) : bytes;
  return asset;
}

Ref<Texture> makeTexture(std::string name, Bitmap bitmap) { return keep<Texture>(std::move(name), std::move(bitmap)); }
Ref<Sprite> makeSprite(std::string name, Bitmap bitmap) { return keep<Sprite>(std::move(name), std::move(bitmap)); }
void destroy(const Ref<Texture>& texture) { drop(texture); }
void destroy(const Ref<Sprite>& sprite) { drop(sprite); }

}  // namespace engine

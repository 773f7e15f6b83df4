#include "engine/data/pictures.h"

#include <cmath>

#include "engine/base/budget.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/draw_ahead.h"
#include "engine/data/json.h"
#include "engine/draw/mask.h"
#include "engine/draw/picture_file.h"

namespace engine {

namespace {

// The source text of a drawing (SVG), for pictures that show all of it but one group.
struct Drawing : Object {
  static std::unique_ptr<Drawing> read(std::string_view bytes, const std::string&) {
    auto drawing = std::make_unique<Drawing>();
    drawing->source = bytes;
    return drawing;
  }
  std::string source;
};

}  // namespace

REGISTER_ASSET(Texture, "svg", "png")
REGISTER_ASSET(Sprite, "svg", "png", "crop")
REGISTER_ASSET(Drawing, "svg")
REGISTER_ASSET(TextAsset, "txt", "csv", "json")

namespace {

// Width of the paper edge round figures, in interface units; slightly thinner than the lines of their drawings.
constexpr float cutoutEdge = 3;

// Made by code; they belong to no AssetBank.
std::vector<std::unique_ptr<Sprite>> madeSprites;

// Content of a ".crop" file: a part of another picture, in that picture's units. So a hero's face is only drawn once,
// as part of the figure.
struct Crop {
  std::string picture;
  float x = 0, y = 0, width = 0, height = 0;
  std::string without;  // instead of a part: the whole drawing without the group of this id
  FIELDS(picture, x, y, width, height, without)
};

PackedBitmap partOf(const Crop& crop) {
  const Ref<Sprite> whole = findAsset<Sprite>(crop.picture);
  if (!whole) return {};
  const PackedBitmap& cutout = whole->cutout();
  const Bitmap figure = cutout.unpacked();
  const int edge = (figure.width() - whole->bitmap().width()) / 2;
  const auto pixels = [&](float units) { return int(std::lround(units * whole->scale)); };
  return figure.cropped(pixels(crop.x) + edge, pixels(crop.y) + edge, pixels(crop.width), pixels(crop.height));
}

std::function<PackedBitmap()> decodedAhead(std::string_view bytes, const std::string& path) {
  return drawnAhead([file = std::string(bytes), path]() -> PackedBitmap {
    return decodePicture(file, path, pixelsPerUnit).value_or(Bitmap());
  });
}

void readFile(Sprite& sprite, std::string_view bytes, const std::string& path) {
  const PictureForm form(bytes, pixelsPerUnit);
  if (form.isDrawing) sprite.scale = pixelsPerUnit;
  sprite.drawLater(form.size, decodedAhead(bytes, path));
}

void readWithout(Sprite& sprite, const Crop& crop, const std::string& path) {
  const Ref<Drawing> whole = findAsset<Drawing>(crop.picture);
  if (!whole) throw std::runtime_error("there is no drawing " + crop.picture);
  std::string source = whole->source;
  const std::string group = "id=\"" + crop.without + '"';
  if (const std::size_t at = source.find(group); at != source.npos)
    source.replace(at, group.size(), "display=\"none\"");
  else
    logWarning(path + ": the drawing " + crop.picture + " has no group " + crop.without);
  readFile(sprite, source, path);
}

void readCrop(Sprite& sprite, std::string_view bytes, const std::string& path) {
  Crop crop;
  if (const JsonError error = fromJson(bytes, crop)) throw std::runtime_error(error.text);
  if (!crop.without.empty()) return readWithout(sprite, crop, path);
  const Ref<Sprite> whole = findAsset<Sprite>(crop.picture);
  if (!whole) throw std::runtime_error("there is no picture " + crop.picture);
  sprite.scale = whole->scale;
  sprite.drawLater(pixelsOf(Vec2(crop.width, crop.height) * whole->scale), [crop] { return partOf(crop); });
}

}  // namespace

std::unique_ptr<Texture> Texture::read(std::string_view bytes, const std::string& path) {
  auto texture = std::make_unique<Texture>();
  texture->name = lastPart(path);
  texture->open_ = decodedAhead(bytes, path);
  return texture;
}

const PackedBitmap& Texture::bitmap() const {
  if (open_) bitmap_ = std::exchange(open_, nullptr)();
  return bitmap_;
}

std::unique_ptr<Sprite> Sprite::read(std::string_view bytes, const std::string& path) {
  auto sprite = std::make_unique<Sprite>();
  sprite->name = lastPart(path);
  try {
    bytes.starts_with('{') ? readCrop(*sprite, bytes, path) : readFile(*sprite, bytes, path);
    return sprite;
  } catch (const std::exception& problem) {
    return logError("picture " + path + " can't be read: " + problem.what()), nullptr;
  }
}

float Sprite::edge() const { return cutoutEdge * scale; }

Vec2 Sprite::cutoutSize() const {
  return pixels_ == Vec2(0) ? Vec2(0) : (pixels_ + float(2 * marginFor(edge()))) / scale;
}

const PackedBitmap& Sprite::bitmap() const {
  if (!draw_) return bitmap_;
  bitmap_ = std::exchange(draw_, nullptr)();
  // If decoding failed: transparent, of the same size.
  if (bitmap_.empty()) bitmap_ = Bitmap(int(pixels_.x), int(pixels_.y));
  return bitmap_;
}

const PackedBitmap& Sprite::cutout() const {
  if (cutout_.empty() && !bitmap().empty()) cutout_ = withCutoutEdge(bitmap().unpacked(), edge());
  return cutout_;
}

void Sprite::setBitmap(PackedBitmap bitmap) {
  drawLater(Vec2(bitmap.width(), bitmap.height()), nullptr);
  bitmap_ = std::move(bitmap);
}

void Sprite::drawLater(Vec2 pixels, std::function<PackedBitmap()> draw) {
  pixels_ = pixels;
  draw_ = std::move(draw);
  bitmap_ = cutout_ = PackedBitmap();
}

std::unique_ptr<TextAsset> TextAsset::read(std::string_view bytes, const std::string& path) {
  if (bytes.size() > budget::table) return logError(path + ": no text is so long"), nullptr;
  auto asset = std::make_unique<TextAsset>();
  asset->name = lastPart(path);
  asset->text = bytes.starts_with("\xEF\xBB\xBF") ? bytes.substr(3) : bytes;
  return asset;
}

Ref<Sprite> makeSprite(std::string name, PackedBitmap bitmap) {
  Sprite& sprite = *madeSprites.emplace_back(std::make_unique<Sprite>());
  sprite.name = std::move(name);
  sprite.setBitmap(std::move(bitmap));
  return sprite;
}

void destroy(const Ref<Sprite>& sprite) {
  std::erase_if(madeSprites, [&sprite](const auto& made) { return made.get() == sprite.get(); });
}

}  // namespace engine

// Pictures and plain texts as assets.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/data/assets.h"
#include "engine/draw/packed_bitmap.h"

namespace engine {

// Drawings (SVG) are kept at this many pixels a unit, so that they stay sharp when shown larger.
inline constexpr float pixelsPerUnit = 2;

// Pixels that a material works with.
class Texture : public Object {
 public:
  static std::unique_ptr<Texture> read(std::string_view bytes, const std::string& path);

  std::string name;

  // Opened when it is first asked for. Empty when that fails.
  const PackedBitmap& bitmap() const;

 private:
  mutable std::function<PackedBitmap()> open_;  // until it is open
  mutable PackedBitmap bitmap_;
};

// A picture of the interface or a figure of the world. A ".crop" file shows a part of another picture, with its paper
// edge: {"picture": "hero/maren", "x": 16, "y": 10, "width": 62, "height": 62}.
class Sprite : public Object {
 public:
  static std::unique_ptr<Sprite> read(std::string_view bytes, const std::string& path);

  std::string name;
  float scale = 1;  // pixels a unit
  Vec4 borders{0};  // pixels that keep their size when the rest is stretched: left, lower, right, upper

  // Sizes are known without drawing.
  Vec2 size() const { return pixels_ / scale; }
  Vec2 cutoutSize() const;
  // A drawing is drawn when it is first asked for: a scene names many more than it shows.
  const PackedBitmap& bitmap() const;
  // With the paper edge that every figure has.
  const PackedBitmap& cutout() const;

  void setBitmap(PackedBitmap bitmap);
  void drawLater(Vec2 pixels, std::function<PackedBitmap()> draw);

 private:
  float edge() const;  // in pixels

  Vec2 pixels_{0};
  mutable std::function<PackedBitmap()> draw_;  // until it is drawn
  mutable PackedBitmap bitmap_, cutout_;
};

class TextAsset : public Object {
 public:
  static std::unique_ptr<TextAsset> read(std::string_view bytes, const std::string& path);

  std::string name;
  std::string text;
};

// Made by code; it lives until it is destroyed. Destroying what came from a file does nothing.
Ref<Sprite> makeSprite(std::string name, PackedBitmap bitmap);
void destroy(const Ref<Sprite>& sprite);

}  // namespace engine
